namespace RibbonRoom;

/// <summary>What the game and the outside services tell each other.</summary>
public static partial class SDKEvents
{
    /// <summary>The first screen of this run has opened.</summary>
    /// <param name="BoardEntity">The player's record.</param>
    /// <param name="PreviousSessionSeconds">The seconds that the run before this one lasted.</param>
    /// <param name="Summary">What was done in it.</param>
    /// <param name="SplashMilliseconds">The milliseconds that this start took.</param>
    public record struct PreviousSessionSummarized(
        BoardEntity BoardEntity,
        long PreviousSessionSeconds,
        SessionSummary Summary,
        int SplashMilliseconds
    ) : IEvent;

    /// <summary>An interstitial has earned something; amounts are in US dollars.</summary>
    public record struct InterstitialShown(string AdNetwork, double Revenue, double LifetimeRevenue) : IEvent;

    /// <summary>A clip has earned something; amounts are in US dollars.</summary>
    public record struct RewardedAdShown(string AdNetwork, double Revenue, double LifetimeRevenue) : IEvent;

    public record struct HomeClicked(BoardEntity BoardEntity, int AvailableMetaTaskCount) : IEvent;
}

namespace Tavrel;

/// <summary>What the game and the outside services tell each other.</summary>
public static partial class SDKEvents
{
    public record struct SaveAnalyticsEntity : IEvent;

    public record struct SaveAnalyticsCompleted(AnalyticsEntity Entity, bool IsTester) : IEvent;

    public record struct TesterStatusChanged : IEvent;

    public record struct RewardedAdDismissed(string AdNetwork, double Revenue, string Trigger, string AdId) : IEvent;

    public record struct RewardedAdEarned : IEvent;

    public record struct RewardedAdFailedToShown : IEvent;

    public record struct ShowRewarded(string Trigger) : IEvent;

    public record struct ShowInterstitial(int DelayMs, bool IsMeta, bool IsDynamicTask, bool IsBubblePin, bool InterstitialCanNotBeshown)
        : IEvent;

    public record struct HomeClick(BoardEntity BoardEntity, int AvailableMetaTaskCount) : IEvent;
}

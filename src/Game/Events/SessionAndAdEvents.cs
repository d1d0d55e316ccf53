// Messages between the game and external services.
namespace RibbonRoom.SessionAndAdEvents;

/// <summary>Raised when the first screen of a session opens, to report the previous session.</summary>
/// <param name="Summary">The player's actions in the previous session.</param>
public record struct PreviousSessionSummarized(
    PlayerSave PlayerSave,
    long PreviousSessionSeconds,
    SessionSummary Summary,
    int StartupMilliseconds
) : IBusEvent;

/// <summary>An interstitial ad has earned money. The amounts are in US dollars.</summary>
public record struct InterstitialRevenueReceived(string AdNetwork, double RevenueUsd, double LifetimeRevenueUsd) : IBusEvent;

/// <summary>A rewarded ad has earned money. The amounts are in US dollars.</summary>
public record struct RewardedAdRevenueReceived(string AdNetwork, double RevenueUsd, double LifetimeRevenueUsd) : IBusEvent;

public record struct HomeButtonClicked(PlayerSave PlayerSave, int AvailableMakeoverTaskCount) : IPlayerEvent;

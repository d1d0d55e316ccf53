namespace RibbonRoom.AnalyticsEvents;

public record struct SeasonPointsGained(int Amount, string Reason, PlayerSave PlayerSave, CustomerTask? CustomerTask = null) : IPlayerEvent;

/// <param name="PhaseNumber">The number of the phase.</param>
/// <param name="IsPaidPassReward">True for a reward that needs a pass.</param>
/// <param name="SeasonPointsAndId">
/// The season's state at the time of the claim. When the report is sent, the next season may have begun.
/// </param>
/// <param name="IsGrantedAtSeasonEnd">True if the reward was granted automatically at the end of the season.</param>
public record struct SeasonPassRewardClaimed(
    int PhaseNumber,
    bool IsPaidPassReward,
    (int Points, int ID) SeasonPointsAndId,
    bool IsGrantedAtSeasonEnd = false
) : IBusEvent;

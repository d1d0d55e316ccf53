namespace RibbonRoom;

public sealed partial class MasterController
{
    /// <summary>The player came under a balance for the first time, and her season is still to be brought into line with it.</summary>
    public bool IsRolloutSeason { get; private set; }

    /// <summary>Points count only for a player who has seen what they are for.</summary>
    public bool IsValidToAddSeasonPoints() =>
        ActiveSeason
            is {
                Available: true,
                IsOver: false,
                SeasonPassItemEntity: { IsBonusBankFull: false, IsOpenedBefore: true, IsFinished: false }
            };

    /// <summary>Keeps the phase that the player has reached, and begins it anew.</summary>
    public void RolloutSeasonPass()
    {
        if (ActiveSeason is not { Available: true, ActiveSeasonJsonData: { } rules, SeasonPassItemEntity: { } record })
            return;
        record.Phase = Math.Min(record.Phase, rules.Phases.Count);
        (record.WaitingPoint, record.WaitingPopupPoint) = (0, 0);
        record.Point = rules.FindPointsFromPhase(record.Phase);
        IsRolloutSeason = false;
    }
}

namespace RibbonRoom;

// The rewards of stations are granted when the main popup opens and the heroine flies past them, not when the player reaches their points.
public sealed partial class GalacticDreamHandler : IEventWithTravelingFigure
{
    public int LastSeenPoints
    {
        get => SavedGalacticDream.LastSeenProgress;
        set => SavedGalacticDream.LastSeenProgress = value;
    }

    /// <summary>Moves the heroine to the current progress, and grants the rewards of the passed stations.</summary>
    public TravelingFigureJourney FlyHeroineAndGrantRewards()
    {
        if (this.HasUnseenProgress())
        {
            SavedGalacticDream.FirstSessionCycle = false;
            if (Progress.AreAllRemainingStepsClaimable)
                ExchangeRemainingItemsForPoints();
        }
        return this.CreateJourneyAndGrantRewards((from, to) => Enumerable.Range(from.Step, to.Step - from.Step).Select(GrantStationReward));
    }

    /// <summary>Exchanges the unused stars for points at the end of the event, and then moves the heroine.</summary>
    public TravelingFigureJourney CollectStarsAndFlyHeroine()
    {
        ExchangeRemainingItemsForPoints();
        return FlyHeroineAndGrantRewards();
    }

    public override bool CanClaimFromHomeIcon => Progress.AreAllRemainingStepsClaimable;

    public override void ClaimRewards() => this.OpenPopupOrFinishEvent();

    protected override bool HasResultToShowBeforeEndPopup => this.HasUnseenProgress();

    private GrantedRewards GrantStationReward(int stationNumber) =>
        Progress.Steps[stationNumber - 1].GrantReward($"{Content.CodeName}_{stationNumber}");
}

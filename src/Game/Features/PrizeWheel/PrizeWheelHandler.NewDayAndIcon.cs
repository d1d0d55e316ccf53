namespace RibbonRoom;

// A new day brings the spins back.
public sealed partial class PrizeWheelHandler : IFeatureIconHandler, IHomeTutorialHandler
{
    public TutorialStepId HomeTutorialStep => TutorialStepId.PrizeWheelIcon;

    public override void OnBoardInitialized()
    {
        // A new player's record is not the game's until her first board stands.
        if (CurrentGame.Player != null)
            SkipTutorialsIfWheelWasSeen();
    }

    /// <summary>Who bought the golden spin on a clock that ran ahead has had this day's.</summary>
    public override void OnNewDay(int daysMissed)
    {
        if (MasterController.Instance.IAPController.IsPrizeWheelPurchasedToday())
            User.AllDailyJackpotCompleted = true;
        else
            User.ResetPrizeWheelSpins();
    }

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && IsActive ? "PrizeWheelIcon" : null;

    /// <summary>A player who already knows the wheel needs no lesson on it.</summary>
    private static void SkipTutorialsIfWheelWasSeen()
    {
        if (!User.SeenDailyJackpotBefore || !Lessons.IsPending(TutorialStepId.PrizeWheelIcon))
            return;
        Lessons.MarkCompleted(TutorialStepId.PrizeWheelIcon);
        Lessons.MarkCompleted(TutorialStepId.PrizeWheelStop);
    }
}

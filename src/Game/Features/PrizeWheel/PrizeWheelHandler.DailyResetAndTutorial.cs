namespace RibbonRoom;

// Resets the spins each day, and starts the tutorial.
public sealed partial class PrizeWheelHandler : IFeatureWithIcons, IAutoPopupHandler
{
    public PopupRequest? GetDuePopupRequest() =>
        IsActive && Tutorials.IsStepPending(TutorialStepId.PrizeWheelIcon)
            ? PopupRequest.CreateForIconTutorial(TutorialStepId.PrizeWheelIcon)
            : null;

    public override void OnBoardInitialized() => SkipTutorialsIfWheelWasSeen();

    /// <summary>
    /// Resets the day's spins. If the system clock was ahead, the player may already have bought today's golden spin. In this case, there
    /// are no more spins today.
    /// </summary>
    public override void OnNewDay(int daysMissed)
    {
        if (WasGoldenSpinPurchasedToday())
            User.AllDailyJackpotCompleted = true;
        else
            User.ResetPrizeWheelSpins();
    }

    private static bool WasGoldenSpinPurchasedToday() =>
        IAPController.GetPackagesConfig().GetPrizeWheelPackage() is { } package
        && CurrentGame.Player!.Meta.GetPurchasesOfTodayOrLast24Hours(usesCalendarDays: true).Exists(purchase => purchase.ID == package.ID);

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && IsActive ? "PrizeWheelIcon" : null;

    /// <summary>Skips the tutorials for a player who already knows the wheel.</summary>
    private static void SkipTutorialsIfWheelWasSeen()
    {
        if (!User.SeenDailyJackpotBefore || !Tutorials.IsStepPending(TutorialStepId.PrizeWheelIcon))
            return;
        Tutorials.MarkStepCompleted(TutorialStepId.PrizeWheelIcon);
        Tutorials.MarkStepCompleted(TutorialStepId.PrizeWheelStop);
    }
}

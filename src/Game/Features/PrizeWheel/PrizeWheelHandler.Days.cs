namespace RibbonRoom;

// A new day brings the spins back.
public sealed partial class PrizeWheelHandler : IFeatureIconHandler, IHomeLessonHandler
{
    public TutorialIndex HomeLesson => TutorialIndex.PrizeWheelIcon;

    public override void OnInitializeBoard()
    {
        // A new player's record is not the game's until her first board stands.
        if (CurrentGame.Player != null)
            SkipKnownLessons();
    }

    /// <summary>Who bought the golden spin on a clock that ran ahead has had this day's.</summary>
    public override void OnNewDay(int daysMissed)
    {
        if (MasterController.Instance.IAPController.IsPrizeWheelPurchasedToday())
            User.AllDailyJackpotCompleted = true;
        else
            User.ResetDailyJackpot();
    }

    public string? GetIconView(FeatureIconPosition place) => place == FeatureIconPosition.HomeRight && IsActive ? "PrizeWheelIcon" : null;

    /// <summary>A player who already knows the wheel needs no lesson on it.</summary>
    private static void SkipKnownLessons()
    {
        if (!User.SeenDailyJackpotBefore || !Lessons.IsPending(TutorialIndex.PrizeWheelIcon))
            return;
        Lessons.Skip(TutorialIndex.PrizeWheelIcon);
        Lessons.Skip(TutorialIndex.PrizeWheelStop);
    }
}

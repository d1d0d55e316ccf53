namespace VevazAzovaz.Daily;

/// <summary>The calendar's full-screen shows. Each ends when the player has tapped it away.</summary>
public static class CalendarShows
{
    private const float GiftBoxDelay = 0.3f;
    private const int ChestSkins = 3;
    private const string ChestFigure = "calendar-chest";
    private static readonly Vector2 Origin = new(0, -400);

    /// <summary>Shows a day's gift that is already paid.</summary>
    public static Task ShowDay(DailyRewardData day, FirebaseEvent.CalendarRewardClaimed report)
    {
        var closed = Show(day.Read(), MainAnimationType.Empty, null);
        if (
            day.Rewarded
            && MediationSDKController.Instance?.IsRewardedAdReady() == true
            && PopupManager.GetActivePopup<RewardsShowAreaView>() is { } show
        )
            Views.Create<CalendarDoubleButton>(nameof(CalendarDoubleButton), show.Node).Initialize(day, report);
        return closed;
    }

    /// <summary>The seventh day. It is checked in and paid at the tap that opens the box.</summary>
    public static Task ShowGiftBox(DailyRewardData day) =>
        Show(
            [],
            MainAnimationType.GiftBox,
            new(() => MasterController.Instance.MasterAnimationController.SetDailyChestRewards(new(), Origin, 0, day, GiftBoxDelay, true))
            {
                Figure = "gift-box",
            }
        );

    /// <summary>A chest of the track. It is drawn and paid at the tap that opens it.</summary>
    public static Task ShowChest(BalanceProbabilityMechanicModel contents, int index) =>
        Show(
            [],
            MainAnimationType.Calendar,
            new(() => MasterController.Instance.MasterAnimationController.SetDailyChestRewards(contents, Origin, index, null, 0, false))
            {
                Figure = ChestFigure,
                Skin = SkinOf(index),
            }
        );

    /// <summary>Each chest of the track has a look of its own.</summary>
    public static string SkinOf(int index) => $"calendar-{index % ChestSkins}";

    private static Task Show(List<Prize> rewards, MainAnimationType type, CalendarLook? look)
    {
        PopupManager.ShowRewardsShowAreaPopup(
            new()
            {
                Rewards = rewards,
                AnimationInfo = new(type, HeaderAnimationType.Red, CustomAnimationInfo: look),
                IsPreventRewardAnimation = true,
                PreventAutoPopUp = true,
            }
        );
        return Async.Until(() => !PopupManager.IsPopupActive<RewardsShowAreaView>(), PopupManager.GetActivePopup<CalendarPopup>()!.Life);
    }
}

using Tests.TasksTests;

namespace Tests.DailyBundleTests;

public class DailyBundleTests
{
    [Fact]
    public void They_open_at_the_first_visit_of_a_day_and_leave_at_midnight()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        // Her own midnight, which is nothing to them, comes after the first visit.
        var offset = TimeSpan.FromMinutes(DateUtils.GetMillisecondsToMidnight(useUTC: true) / 60_000 - 1);
        if (offset.TotalHours > 14)
            offset -= TimeSpan.FromDays(1);
        Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("Late", offset, null, null);
        HeadlessEngine.EnableFeatures("DailyBundles");
        game.ReturnAt(6);
        List<bool> met = [];
        for (int visit = 0; visit < 3; visit++)
        {
            met.Add(game.ComeHomeTo<DailyBundlesPopup>());
            if (visit == 0)
            {
                game.ListenFor(() => false);
                game.ShiftClock(120);
                game.Tap("PlayButton");
                game.RunUntil(() => game.ScreenName == "board");
                met.Add(game.ComeHomeTo<DailyBundlesPopup>());
            }
            game.Restart(60);
        }

        Assert.Equal([true, false, false, false], met);
        game.Restart(86_400);
        Assert.True(game.ComeHomeTo<DailyBundlesPopup>());
        var yesterdays = PopupManager.FindActivePopup<DailyBundlesPopup>()!;
        game.ShiftClock(86_400);
        game.RunFor(2);
        // The new day's come in their place, though the game was not closed.
        Assert.False(yesterdays.IsAlive());
        Assert.True(PopupManager.IsPopupActive<DailyBundlesPopup>());

        // Who has been here twice that day without having met them is left in peace.
        game.Restart(86_400);
        game.Restart(60);
        Assert.False(game.ComeHomeTo<DailyBundlesPopup>());
        Assert.True(DailyBundlesHandler.AreBundlesAvailable);

        // Nothing is counted for whom they are not yet meant.
        game.User.Level = 1;
        Assert.False(DailyBundlesHandler.AreBundlesAvailable);
        game.ShiftClock(86_400);
        game.RunFor(2);
        Assert.Null(game.Master.BoardEntity.GetShopEntity().DailyBundlesEntity.FindTodaysRecord());
        Assert.Null(HeadlessEngine.FindVisibleNode("DailyBundlesHomeIcon"));
    }

    [Fact]
    public void A_tap_on_one_of_their_items_tells_where_it_comes_from()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("DailyBundles");
        game.ReturnAt(6);
        Assert.True(game.ComeHomeTo<DailyBundlesPopup>());
        game.RunUntil(() => game.AcceptsInput);
        var bundles = PopupManager.FindActivePopup<DailyBundlesPopup>()!.BundleViews;
        var things = bundles.SelectMany(bundle => bundle.RewardsParent!.GetComponentsInChildren<RewardView>());
        game.TapOn(things.First(thing => thing.InfoIcon!.Active).Node);
        game.RunFor(1);
        Assert.Equal(nameof(ItemTreePopup), game.PopupName);
    }
}

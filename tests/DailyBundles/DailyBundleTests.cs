using Tests.TasksTests;

namespace Tests.DailyBundleTests;

public class DailyBundleTests
{
    [Fact]
    public void They_open_at_the_first_visit_of_a_day_and_leave_at_midnight()
    {
        using var game = new HeadlessGame(developer: true);
        // Her own midnight, which is nothing to them, comes after the first visit.
        var offset = TimeSpan.FromMinutes(DateUtils.GetRemainingTimeToMidnight(useUTC: true) / 60_000 - 1);
        if (offset.TotalHours > 14)
            offset -= TimeSpan.FromDays(1);
        Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("Late", offset, null, null);
        HeadlessEngine.AlsoRun("DailyBundles");
        game.ReturnAt(6);
        List<bool> met = [];
        for (int visit = 0; visit < 3; visit++)
        {
            met.Add(game.ComeHomeTo<SegmentedDailyOfferPopup>());
            if (visit == 0)
            {
                game.ListenFor(() => false);
                game.MoveClock(120);
                game.Tap("PlayButton");
                game.StepUntil(() => game.ScreenName == "board");
                met.Add(game.ComeHomeTo<SegmentedDailyOfferPopup>());
            }
            game.Reopen(60);
        }

        Assert.Equal([true, false, false, false], met);
        game.Reopen(86_400);
        Assert.True(game.ComeHomeTo<SegmentedDailyOfferPopup>());
        var yesterdays = PopupManager.GetActivePopup<SegmentedDailyOfferPopup>()!;
        game.MoveClock(86_400);
        game.Step(2);
        // The new day's come in their place, though the game was not closed.
        Assert.False(yesterdays.IsAlive());
        Assert.True(PopupManager.IsPopupActive<SegmentedDailyOfferPopup>());

        // Who has been here twice that day without having met them is left in peace.
        game.Reopen(86_400);
        game.Reopen(60);
        Assert.False(game.ComeHomeTo<SegmentedDailyOfferPopup>());
        Assert.True(DailyBundlesHandler.AreOnOffer);

        // Nothing is counted for whom they are not yet meant.
        game.User.Level = 1;
        Assert.False(DailyBundlesHandler.AreOnOffer);
        game.MoveClock(86_400);
        game.Step(2);
        Assert.Null(game.Master.BoardEntity.GetShopEntity().DailyBundlesEntity.FindToday());
        Assert.Null(HeadlessEngine.Visible("DailyBundleButtonController"));
    }

    [Fact]
    public void A_tap_on_one_of_their_items_tells_where_it_comes_from()
    {
        using var game = new HeadlessGame(developer: true);
        HeadlessEngine.AlsoRun("DailyBundles");
        game.ReturnAt(6);
        Assert.True(game.ComeHomeTo<SegmentedDailyOfferPopup>());
        game.StepUntil(() => game.TakesInput);
        var bundles = PopupManager.GetActivePopup<SegmentedDailyOfferPopup>()!.BundleViews;
        var things = bundles.SelectMany(bundle => bundle.Rewards!.GetAllInChildren<BaseRewardImage>());
        game.TapOn(things.First(thing => thing.InfoImageObject!.Active).Node);
        game.Step(1);
        Assert.Equal(nameof(ItemTreePopup), game.PopupName);
    }
}

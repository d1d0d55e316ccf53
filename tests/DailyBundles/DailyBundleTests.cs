namespace Tests.DailyBundleTests;

public class DailyBundleTests
{
    [Fact]
    public void They_open_at_the_first_visit_of_a_day_and_leave_at_midnight()
    {
        using var game = new PlayedGame(developer: true);
        Bench.AlsoRun("DailyBundles");
        game.Start();
        game.User.Level = 6;
        game.SkipIntroductions();
        game.Master.BoardEntity.GetShopEntity().SetStarterPackDisabled();
        List<bool> met = [];
        for (int visit = 0; visit < 3; visit++)
        {
            game.Reopen(60);
            met.Add(Meets(game));
        }

        Assert.Equal([true, false, false], met);
        game.Reopen(86_400);
        Assert.True(Meets(game));
        game.MoveClock(86_400);
        game.Step(2);
        Assert.False(PopupManager.IsPopupActive<SegmentedDailyOfferPopup>());
    }

    private static bool Meets(PlayedGame game)
    {
        game.Step(1);
        if (game.ScreenName == "board")
            game.Tap("HomeButton");
        for (int tries = 0; tries < 8; tries++)
        {
            game.Step(3);
            if (game.PopupName == nameof(SegmentedDailyOfferPopup))
                return true;
            if (game.PopupName != "none")
                game.PressKey(Key.Escape);
        }

        return false;
    }
}

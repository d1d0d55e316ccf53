/*
 * Checks the popup stack as a player meets it: which popups stay open after a close, a tap, the
 * Escape key or a purchase, how dark the screen behind them gets, and what is reported and played.
 * The tests open popups, move the game on with Game.RunFor or Game.RunFrames, and compare
 * OpenNames, the drawn dim or the collected records. Opening and closing take game time, so a
 * check straight after a close sees the start of the transition.
 */
namespace Tests.PopupsTests;

public class StackTests : PopupBench
{
    /// <summary>Of the dims over a white corner of the screen, all together.</summary>
    private static float DrawnDim()
    {
        var paper = new Node("Paper", ServiceLocator.Instance.Get<DefaultPopupScreen>()!.Node).AddComponent<Picture>(p => p.Solid = true);
        paper.Node.Stretch();
        using var image = Renderer.CaptureImage(0.1f);
        using var pixels = image.PeekPixels();
        paper.Node.Destroy();
        // Turns the green channel into an opacity: 255 is untouched white and gives 0, while 0x19,
        // which is 25, gives 1. Under a dim of 0.8 the pixel has 255 - 0.8 * 230 = 71, and (255 -
        // 71) / 230 is 0.8 again.
        return (255f - pixels.GetPixelColor(2, 2).Green) / (255 - 0x19);
    }

    /// <summary>Wherever she comes from.</summary>
    [Fact]
    public void A_purchase_closes_all_that_led_to_it_and_nothing_else()
    {
        PopupManager.Open<EnergyPopup>(popup => popup.Initialize());
        Notice("news");
        PopupManager.Open<InventoryPopup>(popup => popup.Initialize());
        PopupManager.PopupService.CloseMatchingPopups(popup => popup.ClosesAfterPurchase());
        Assert.Equal(["news"], OpenNames);
    }

    [Fact]
    public void The_dim_depends_on_the_whole_stack()
    {
        Notice("lower");
        Game.RunFor(0.5f);
        Assert.Equal(0.8f, DrawnDim(), 0.01f);
        var upper = Notice("upper");
        Game.RunFor(0.5f);
        // Each dim lets a part of the light through, and the parts multiply: 0.6 * 0.15 = 0.09, so
        // both together darken by 0.91.
        Assert.Equal(1 - (1 - 0.4f) * (1 - 0.85f), DrawnDim(), 0.01f);

        // Nowhere does it get darker on its way back.
        upper.OnCloseClicked();
        // The game has not run since the click, so the dim must still lie between the final 0.8
        // and the 0.91 of both popups.
        Assert.InRange(DrawnDim(), 0.8f, 0.92f);
        Game.RunFor(0.5f);
        Assert.Equal(0.8f, DrawnDim(), 0.01f);
    }

    [Fact]
    public void WhereTwoPopupsLeaveTogetherTheScreenDoesNotLightUpAtOnce()
    {
        var (lower, upper) = (Notice("lower"), Notice("upper"));
        Game.RunFor(0.5f);
        upper.OnCloseClicked();
        lower.OnCloseClicked();
        Assert.InRange(DrawnDim(), 0.8f, 0.92f);
        Game.RunFor(0.5f);
        Assert.Equal(0, DrawnDim(), 0.01f);
    }

    [Fact]
    public void A_lower_popup_takes_its_own_dim_with_it_and_the_next_popup_finds_the_dim_in_place()
    {
        var (lower, upper) = (Notice("lower"), Notice("upper"));
        Later("next");
        lower.OnCloseClicked();
        Game.RunFor(0.5f);
        Assert.Equal(0.8f, upper.Layer!.ActiveBackground!.DimPicture.Alpha);
        Assert.Equal(0.8f, DrawnDim(), 0.01f);

        upper.OnCloseClicked();
        // Look opens the queued popup in place of the upper one, and the dim is measured without
        // running the game in between. A dim that faded in anew would be below 0.8.
        NextPopup.Look();
        Assert.Equal(["next"], OpenNames);
        Assert.Equal(0.8f, DrawnDim(), 0.01f);
    }

    [Fact]
    public void The_screen_does_not_flash_when_one_popup_leads_to_another()
    {
        var first = Notice("first");
        Game.RunFor(1);
        first.Close();
        Notice("second");
        // The first measurement comes before any frame has run and the others follow frame by
        // frame, so a single bright frame at the handover fails the test.
        for (int frame = 0; frame < 20; frame++)
        {
            Assert.Equal(0.8f, DrawnDim(), 0.02f);
            Game.RunFrames(1);
        }
    }

    [Fact]
    public void The_screen_stays_bright_until_a_late_popup_comes()
    {
        var popup = Notice("late");
        popup.DelayOpening(0.8f);
        Game.RunFor(0.7f);
        Assert.Equal(0, DrawnDim(), 0.02f);
        Game.RunFor(1);
        Assert.Equal(0.8f, DrawnDim(), 0.02f);
        Assert.Equal(Vector2.One, popup.Node.Scale);
    }

    /// <summary>
    /// Select opens one popup per number while the earlier ones stay open. The orders rise by 100,
    /// from 100 for the first to 500 for the fifth, and the sixth gets 100 again.
    /// </summary>
    [Fact]
    public void Five_popups_stack_and_the_sixth_starts_over() =>
        Assert.Equal(
            [100, 200, 300, 400, 500, 100],
            Enumerable.Range(0, 6).Select(i => Sorting.GetLayerAndOrder(Notice($"{i}").Node).Order)
        );

    [Fact]
    public void Escape_closes_the_top_popup_and_only_once_it_has_opened()
    {
        Notice("lower");
        Game.RunFor(1);
        Notice("upper");
        // The upper popup is still opening here, so the key must close neither it nor the lower
        // one.
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Equal(["lower", "upper"], OpenNames);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Equal(["lower"], OpenNames);
    }

    [Fact]
    public void A_popup_clicks_when_the_player_opens_or_closes_it_and_comes_by_itself_without_a_sound()
    {
        Game.RunFor(1);
        Game.TakePlayedSounds();
        Notice("by itself");
        Game.RunFor(1);
        Assert.Empty(Game.TakePlayedSounds());
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "asked for"));
        Game.RunFor(1);
        Assert.Equal(["ButtonPress"], Game.TakePlayedSounds());
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Equal(["ButtonPress"], Game.TakePlayedSounds());
    }

    [Fact]
    public void A_tap_beside_a_popup_closes_it_only_where_allowed()
    {
        var popup = Notice("open");
        Game.RunFor(1);
        Game.Tap(new Vector2(560, 100));
        Assert.Equal(["open"], OpenNames);

        // Two flags have to allow the tap: with IgnoresClicks off, ClosesOnlyByButtons still keeps
        // the popup open until it is off too.
        popup.Layer!.ActiveBackground!.IgnoresClicks = false;
        popup.ClosesOnlyByButtons = true;
        Game.Tap(new Vector2(560, 100));
        Assert.Equal(["open"], OpenNames);
        popup.ClosesOnlyByButtons = false;
        Game.Tap(new Vector2(560, 100));
        Assert.Empty(OpenNames);

        // The dim is used again, and knows nothing of the popup before.
        Notice("another");
        Game.RunFor(1);
        Game.Tap(new Vector2(560, 100));
        Assert.Equal(["another"], OpenNames);
    }

    [Fact]
    public void Giving_up_closes_the_offer_under_the_question()
    {
        var records = new Heard<ReportEvents.PopupStatusChanged>();
        var offer = Notice("offer");
        LastChancePopup.Open("sure", offer, LastChancePopup.DefaultTitleKey, LastChancePopup.DefaultDescriptionKey);
        PopupManager.FindActivePopup<LastChancePopup>()!.OnDeclineOfferClicked();
        Assert.Empty(OpenNames);
        Assert.Contains(new(IsClosed: true, "sure", 500, 0, "auto_gameplay", "Give up"), records);
    }

    private sealed class Offer : BasePopup
    {
        public bool IsLost;

        public override bool IsOfferLostWhenDeclined => IsLost;

        public override string GetReportedName() => "offer";
    }

    /// <summary>Who presses the key once too often loses nothing by it.</summary>
    [Theory]
    [InlineData(false, "Give up")]
    [InlineData(true, "Rethink")]
    public void The_back_key_gives_up_only_what_comes_again(bool isLost, string answer)
    {
        var records = new Heard<ReportEvents.PopupStatusChanged>();
        var offer = new Node("Offer", Node.Root).AddComponent<Offer>(offer => offer.IsLost = isLost);
        LastChancePopup.Open("sure", offer, "key_ok", "key_ok", "key_free");
        Assert.Equal(LocalizedTexts.Get("key_free"), PopupManager.FindActivePopup<LastChancePopup>()!.DeclineButtonText.Text);
        Game.RunFor(1);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Assert.Empty(OpenNames);
        // The first record carries no answer. The second tells what the back key counted as: "Give
        // up" if the offer comes again, "Rethink" if it would be lost.
        Assert.Equal(["", answer], records.Select(record => record.Detail));
    }

    [Fact]
    public void What_was_seen_yesterday_was_not_seen_today()
    {
        Notice("seen");
        Assert.Equal((true, false), (PopupManager.WasOpenedToday<NoticePopup>(), PopupManager.WasOpenedToday<QuitPopup>()));
        Game.ShiftClock(86_400);
        Assert.False(PopupManager.WasOpenedToday<NoticePopup>());
    }

    [Fact]
    public void A_popup_without_a_layer_is_only_hidden_and_one_never_shown_reports_nothing()
    {
        var records = new Heard<ReportEvents.PopupStatusChanged>();
        var popup = Views.Create<NoticePopup>("NoticePopup");
        // The popup joins the active ones without being opened, so it has no layer. The background
        // click can then only deactivate its node, and destroying it reports nothing.
        Service.AddToActivePopups(popup);
        Assert.Null(Service.FindTopLayerPopup());
        Service.OnBackgroundClicked();
        Assert.Equal((true, false, false), (popup.IsAlive(), popup.Node.Active, PopupManager.IsAnyPopupActive()));
        popup.Node.Destroy();
        Assert.Empty(records);
    }

    [Fact]
    public void Popups_that_went_with_their_scene_do_not_hold_the_queue_up()
    {
        Notice("lost");
        Game.RunFor(1);
        // This takes the open popup away without a close. If it still counted as open, the queued
        // one would not come.
        ServiceLocator.Instance.Get<PopupScreens>()!.Node.Destroy();
        Views.Create("PopupScreen");
        Later("next");
        NextPopup.Look();
        Assert.Equal(["next"], OpenNames);
    }

    [Fact]
    public void Two_hundred_openings_leave_nothing_behind()
    {
        var screen = ServiceLocator.Instance.Get<PopupScreens>()!.Node;
        (int Nodes, int Layers, int Tweens) Count()
        {
            Game.RunFor(1);
            return (screen.GetSelfAndDescendants().Count(), Service.ActiveLayers.Count, Tweens.Count);
        }

        // The dim is kept and used again, so the baseline is taken after a first popup has come
        // and gone.
        Notice("warm-up").OnCloseClicked();
        var before = Count();
        for (int i = 0; i < 200; i++)
        {
            var popup = Notice("again");
            // Ten of the 200 popups get 30 frames to open. The others are closed before a frame
            // has run, which cuts their opening short.
            Game.RunFrames(i % 20 == 0 ? 30 : 0);
            popup.OnCloseClicked();
        }
        Assert.Equal(before, Count());
    }
}

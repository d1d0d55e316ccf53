namespace Tests.PopupsTests;

/// <summary>Whatever fails inside a popup, the board plays on and the next popup opens.</summary>
public class FailingPopupTests : PopupBench
{
    private static readonly Exception Failure = new InvalidOperationException("It always fails.");

    [Fact]
    public void A_popup_that_cannot_initialise_makes_way_for_the_next()
    {
        PopupManager.OpenWhenIdle<NoticePopup>(() => Show(_ => throw Failure));
        Later("next");
        NextPopup.Look();
        Assert.Equal(["next"], OpenNames);
        CloseAndMerge();
    }

    [Theory]
    [InlineData("notice")]
    [InlineData("animation")]
    [InlineData("killed")]
    public void A_popup_whose_opening_fails_is_open_all_the_same(string fault)
    {
        var steps = AnimationLoop.Named("PopupOpen").AnimationItems;
        if (fault == "animation")
            steps["broken"] = null!;
        var popup = Show(popup => popup.OpeningFinished += () => Assert.NotEqual("notice", fault))!;
        steps.Remove("broken");
        Game.Errors.Clear();
        if (fault == "killed")
            popup.Node.KillTweens();
        if (fault == "notice")
            Assert.Throws<PlayException>(() => Game.RunFor(1));

        Game.RunFor(1);
        Assert.Equal((Vector2.One, true), (popup.Node.Scale, popup.IsOpeningAnimationFinished));
        Later("next");
        Game.PressKey(Key.Escape);
        Game.RunFor(0.2f);
        Assert.Equal(["next"], OpenNames);
        CloseAndMerge();
    }

    /// <summary>Also one that its feature finds due for ever.</summary>
    [Fact]
    public void A_feature_that_cannot_answer_is_passed_over_and_so_is_a_popup_that_cannot_open()
    {
        Teller.Add(() => throw Failure);
        Teller.Add(() => new(PopupPriority.Hers, () => throw Failure) { RequiredScreen = ScreenType.Gameplay });
        Teller.Add(() => new(PopupPriority.Hers, () => Show(_ => throw Failure)) { RequiredScreen = ScreenType.Gameplay });
        Later("next");
        Teller.Add(() => new(PopupPriority.News, () => Notice("last")) { RequiredScreen = ScreenType.Gameplay });
        NextPopup.Look();
        Assert.Equal(["next"], OpenNames);
        PopupManager.FindActivePopup()!.OnCloseClicked();
        NextPopup.Look();
        Assert.Equal(["last"], OpenNames);
        Game.Errors.Clear();
    }

    [Fact]
    public void A_popup_that_finds_nothing_to_show_is_not_tried_in_every_frame()
    {
        var tries = 0;
        Teller.Add(() => new(PopupPriority.News, () => Show(Leave)) { RequiredScreen = ScreenType.Gameplay });
        NextPopup.Look();
        Game.RunFor(1);
        Assert.Equal((1, true), (tries, PlayerActivity.IsIdleWithoutPopup));

        void Leave(BasePopup popup)
        {
            tries++;
            popup.Close();
        }
    }

    [Fact]
    public void The_end_of_one_opening_frees_nothing_while_another_opens()
    {
        Notice("lower");
        Game.RunFor(0.2f);
        Notice("upper");
        Game.RunUntil(() => !PopupManager.GetActivePopups()[0].IsOpening);
        Assert.True(PopupManager.GetActivePopups()[1].IsOpening && Pointer.IsBlocked);
        Game.RunUntil(() => !PopupManager.GetActivePopups()[1].IsOpening);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void A_popup_that_appears_at_once_lightens_the_dim_below()
    {
        var lower = Notice("lower");
        Game.RunFor(1);
        CircularLoadingPopup.Open();
        Assert.Equal(0.4f, lower.Layer!.ActiveBackground!.DimPicture.Alpha, 0.01f);
    }

    private static BasePopup? Show(Action<NoticePopup> initialize)
    {
        PopupManager.Open(initialize, isAutomatic: true);
        return Service.FindTopLayerPopup();
    }

    private void CloseAndMerge()
    {
        Game.Errors.Clear();
        Game.RunFor(1);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Game.Drag("1,5", "2,5");
        Game.RunFor(1);
        Assert.Equal("11_2", $"{Game.FindItem(2, 5)?.Entity}");
    }
}

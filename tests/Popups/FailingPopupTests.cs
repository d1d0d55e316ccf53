namespace Tests.PopupsTests;

/// <summary>Whatever fails inside a popup, the board plays on and the next popup opens.</summary>
public class FailingPopupTests : PopupBench
{
    private static readonly Exception Failure = new InvalidOperationException("It always fails.");

    [Fact]
    public void A_popup_that_cannot_initialise_makes_way_for_the_next()
    {
        PopupManager.OpenLater<NoticePopup>(() => Show(_ => throw Failure));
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
        var popup = Show(popup => popup.OnOpeningAnimationComplete += () => Assert.NotEqual("notice", fault))!;
        steps.Remove("broken");
        Game.Errors.Clear();
        if (fault == "killed")
            popup.Node.KillTweens();
        if (fault == "notice")
            Assert.Throws<PlayException>(() => Game.Step(1));

        Game.Step(1);
        Assert.Equal((Vector2.One, true), (popup.Node.Scale, popup.IsOpeningAnimationFinished));
        Later("next");
        Game.PressKey(Key.Escape);
        Game.Step(0.2f);
        Assert.Equal(["next"], OpenNames);
        CloseAndMerge();
    }

    /// <summary>Also one that its feature finds due for ever.</summary>
    [Fact]
    public void A_feature_that_cannot_answer_is_passed_over_and_so_is_a_popup_that_cannot_open()
    {
        Teller.Add(() => throw Failure);
        Teller.Add(() => new(PopupPriority.Hers, () => throw Failure) { Screen = ScreenType.Gameplay });
        Teller.Add(() => new(PopupPriority.Hers, () => Show(_ => throw Failure)) { Screen = ScreenType.Gameplay });
        Later("next");
        Teller.Add(() => new(PopupPriority.News, () => Notice("last")) { Screen = ScreenType.Gameplay });
        NextPopup.Look();
        Assert.Equal(["next"], OpenNames);
        PopupManager.GetActivePopup()!.ClosePopupClick();
        NextPopup.Look();
        Assert.Equal(["last"], OpenNames);
        Game.Errors.Clear();
    }

    [Fact]
    public void A_popup_that_finds_nothing_to_show_is_not_tried_in_every_frame()
    {
        var tries = 0;
        Teller.Add(() => new(PopupPriority.News, () => Show(Leave)) { Screen = ScreenType.Gameplay });
        NextPopup.Look();
        Game.Step(1);
        Assert.Equal((1, true), (tries, PlayerActivity.IsFree));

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
        Game.Step(0.2f);
        Notice("upper");
        Game.StepUntil(() => !PopupManager.GetActivePopups()[0].IsOpening);
        Assert.True(PopupManager.GetActivePopups()[1].IsOpening && Pointer.Blocked);
        Game.StepUntil(() => !PopupManager.GetActivePopups()[1].IsOpening);
        Assert.False(Pointer.Blocked);
    }

    [Fact]
    public void A_popup_that_appears_at_once_lightens_the_dim_below()
    {
        var lower = Notice("lower");
        Game.Step(1);
        CircularLoadingPopup.Open();
        Assert.Equal(0.4f, lower.Layer!.ActiveBackground!.Image.Alpha, 0.01f);
    }

    private static BasePopup? Show(Action<NoticePopup> initialize)
    {
        PopupManager.Open(initialize, byItself: true);
        return Service.GetLastActivePopup();
    }

    private void CloseAndMerge()
    {
        Game.Errors.Clear();
        Game.Step(1);
        Game.PressKey(Key.Escape);
        Game.Step(1);
        Game.Drag("1,5", "2,5");
        Game.Step(1);
        Assert.Equal("11_2", $"{Game.ItemAt(2, 5)?.Entity}");
    }
}

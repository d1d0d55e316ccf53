namespace Tests.PopupsTests;

/// <summary>When a popup throws an exception, the next popup must open and the board must stay playable.</summary>
public class FailingPopupTests : PopupTestBase
{
    private static readonly Exception ThrownException = new InvalidOperationException("It always fails.");

    [Fact]
    public void IfAPopupCannotInitializeTheNextOneOpens()
    {
        PopupManager.OpenWhenIdle<NoticePopup>(() => OpenFailingPopup(_ => throw ThrownException));
        OpenNoticeWhenIdle("next");
        DuePopup.TryOpenNext();
        Assert.Equal(["next"], OpenPopupNames);
        ClosePopupAndMergeItems();
    }

    [Fact]
    public void APopupIsOpenAfterwardsIfASubscriberOfItsOpeningThrows()
    {
        var popup = OpenFailingPopup(popup => popup.OpeningFinished += () => throw ThrownException)!;
        Game.LoggedErrors.Clear();
        Assert.Throws<HeadlessGameException>(() => Game.RunFor(1));
        AssertPopupIsOpenAndNextOneFollows(popup);
    }

    [Fact]
    public void APopupIsOpenAfterwardsIfAStepOfItsOpeningAnimationIsMissing()
    {
        var steps = AnimationLoop.GetByName("PopupOpen").AnimationItems;
        steps["broken"] = null!;
        var popup = OpenFailingPopup(_ => { })!;
        steps.Remove("broken");
        Game.LoggedErrors.Clear();
        AssertPopupIsOpenAndNextOneFollows(popup);
    }

    [Fact]
    public void APopupIsOpenAfterwardsIfItsOpeningAnimationIsStopped()
    {
        var popup = OpenFailingPopup(_ => { })!;
        popup.Node.KillTweens();
        AssertPopupIsOpenAndNextOneFollows(popup);
    }

    /// <summary>One of the failing popups never opens, and so it stays due forever.</summary>
    [Fact]
    public void FeaturesAndPopupsThatThrowAreSkippedWhenTheNextPopupIsChosen()
    {
        Teller.Add(() => throw ThrownException);
        Teller.Add(() => new(PopupPriority.RequestedByPlayer, () => throw ThrownException) { RequiredScreen = ScreenType.Gameplay });
        Teller.Add(() =>
            new(PopupPriority.RequestedByPlayer, () => OpenFailingPopup(_ => throw ThrownException))
            {
                RequiredScreen = ScreenType.Gameplay,
            }
        );
        OpenNoticeWhenIdle("next");
        Teller.Add(() => new(PopupPriority.News, () => OpenNotice("last")) { RequiredScreen = ScreenType.Gameplay });
        DuePopup.TryOpenNext();
        Assert.Equal(["next"], OpenPopupNames);
        PopupManager.FindActivePopup()!.OnCloseClicked();
        DuePopup.TryOpenNext();
        Assert.Equal(["last"], OpenPopupNames);
        Game.LoggedErrors.Clear();
    }

    [Fact]
    public void APopupThatClosesItselfAtOnceIsNotOpenedAgainInEveryFrame()
    {
        var tries = 0;
        Teller.Add(() => new(PopupPriority.News, () => OpenFailingPopup(CloseAtOnce)) { RequiredScreen = ScreenType.Gameplay });
        DuePopup.TryOpenNext();
        Game.RunFor(1);
        Assert.Equal((1, true), (tries, PlayerActivity.IsIdleWithoutPopup));

        void CloseAtOnce(BasePopup popup)
        {
            tries++;
            popup.Close();
        }
    }

    [Fact]
    public void InputStaysBlockedUntilTheLastOfSeveralPopupsHasOpened()
    {
        OpenNotice("lower");
        Game.RunFor(0.2f);
        OpenNotice("upper");
        Game.RunUntil(() => !PopupManager.GetActivePopups()[0].IsOpening);
        Assert.True(PopupManager.GetActivePopups()[1].IsOpening && Pointer.IsBlocked);
        Game.RunUntil(() => !PopupManager.GetActivePopups()[1].IsOpening);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void APopupWithoutAnOpeningAnimationLightensTheDimBackgroundOfThePopupBelow()
    {
        var lower = OpenNotice("lower");
        Game.RunFor(1);
        CircularLoadingPopup.Open();
        Assert.Equal(0.4f, lower.Layer!.ActiveBackground!.DimPicture.Alpha, 0.01f);
    }

    private static BasePopup? OpenFailingPopup(Action<NoticePopup> initialize)
    {
        PopupManager.Open(initialize, isAutomatic: true);
        return PopupService.FindTopLayerPopup();
    }

    private void AssertPopupIsOpenAndNextOneFollows(BasePopup popup)
    {
        Game.RunFor(1);
        Assert.Equal((Vector2.One, true), (popup.Node.Scale, popup.IsOpeningAnimationFinished));
        OpenNoticeWhenIdle("next");
        Game.PressKey(Key.Escape);
        Game.RunFor(0.2f);
        Assert.Equal(["next"], OpenPopupNames);
        ClosePopupAndMergeItems();
    }

    private void ClosePopupAndMergeItems()
    {
        Game.LoggedErrors.Clear();
        Game.RunFor(1);
        Game.PressKey(Key.Escape);
        Game.RunFor(1);
        Game.Drag("1,5", "2,5");
        Game.RunFor(1);
        const string BlushBrush = "11_2";
        Assert.Equal(BlushBrush, $"{Game.FindItem(2, 5)?.Entity}");
    }
}

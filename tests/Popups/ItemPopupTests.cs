/*
 * Drives shop, bubble and energy popups in a headless game and checks which popups remain, whether
 * the pointer is blocked and what happened on the board. Time passes through Game.RunFor, so the
 * results depend on the durations chosen around each step. Tests of bubbles start from
 * OpenPopupOfMakeupInBubble, and those of the banner end in AssertEnergyPopupOpensBetween, which
 * checks a time window from both sides.
 */
namespace Tests.PopupsTests;

public class ItemPopupTests : PopupTestBase
{
    [Fact]
    public void TheLoadingPopupOfTheShopOpensOnlyOnce()
    {
        ShopLoadingPopup.Open(onCanceled: () => { });
        ShopLoadingPopup.Open(onCanceled: () => { });
        Game.RunFor(0.1f);
        Assert.Equal(1, PopupManager.GetActivePopupCount());
        // A single Close has to empty the list, so a second popup stacked by the repeated Open
        // would show up here.
        PopupManager.Close<ShopLoadingPopup>();
        Assert.Empty(OpenPopupNames);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void ClosingALoadingPopupWhileItOpensLeavesTheBoardPlayable()
    {
        var item = Game.PutItem(ItemCodes.MakeupLevel1, 3, 3);
        ShopLoadingPopup.Open(onCanceled: () => { });
        Game.RunFor(0.1f);
        Assert.True(Pointer.IsBlocked);

        PopupManager.Close<ShopLoadingPopup>();
        // No time passes between Close and this check, so the block must end at once and not with
        // an animation.
        Assert.False(Pointer.IsBlocked);
        ShowAndCloseResultOfPurchase();
        AssertItemCanBeDragged();

        void ShowAndCloseResultOfPurchase()
        {
            OpenNoticePopup("result");
            Game.RunFor(1);
            Game.Tap("NoticePopup/CloseButton");
            Game.RunFor(0.3f);
        }

        void AssertItemCanBeDragged()
        {
            var itemPosition = Camera.WorldToScreen(item.Node.WorldPosition);
            // Pressing alone is not enough: the move by 200 turns the press into a drag. If the
            // pointer were still blocked, the status would not become DRAGGING.
            Game.PressPointer(itemPosition);
            Game.MovePointerTo(itemPosition + new Vector2(0, 200));
            Assert.Equal(ItemPointerInput.DragStatus.DRAGGING, item.Node.GetComponent<ItemPointerInput>()!.CurrentDragStatus);
        }
    }

    [Fact]
    public void BurstingABubbleRemovesItsItemAndReportsTheSecondsThatWereLeft()
    {
        const string BurstByPlayer = "pin";
        var reports = new RecordedBusEvents<AnalyticsEvents.BubblePopped>();
        var makeup = OpenPopupOfMakeupInBubble(remainingBubbleLifetimeMs: 42_700);
        // Taken before the burst, because the cell is examined after the item has left it.
        var cell = makeup.GetBoardPosition();
        PopupManager.FindActivePopup<BubblePopPopup>()!.OnConfirmClicked();
        Game.RunFor(1);
        var report = Assert.Single(reports);
        // 42,700 ms are 42.7 seconds. The report counts full seconds, so 42 is expected, where
        // rounding would give 43.
        const int FullSecondsLeft = 42;
        Assert.Equal(FullSecondsLeft, report.RemainingLifetimeSeconds);
        Assert.Equal(BurstByPlayer, report.Reason);
        // The bubble can leave another item in the cell.
        Assert.NotEqual(ItemSetIDs.MakeUp, cell.Item?.Entity.SetID);
        Assert.Empty(OpenPopupNames);
    }

    [Fact]
    public void IfABubbleEndsWhileItsPopupOpensThePopupFinishesOpeningAndThenCloses()
    {
        const string BubblePopupName = $"bubble_pin_{ItemCodes.MakeupLevel3}";
        // The 100 ms run out within the first step of 0.3 s. The second step brings the total to
        // 0.6 s, by which time the popup must have closed.
        const int ShorterThanOpeningAnimation = 100;
        OpenPopupOfMakeupInBubble(ShorterThanOpeningAnimation);
        // The bubble is gone, but the popup is still opening.
        Game.RunFor(0.3f);
        Assert.Equal([BubblePopupName], OpenPopupNames);
        Game.RunFor(0.3f);
        Assert.Empty(OpenPopupNames);
        Assert.False(Pointer.IsBlocked);
    }

    [Fact]
    public void TheEnergyPopupFollowsTheOutOfEnergyBannerAfterTwoSeconds()
    {
        OutOfEnergyBannerPopup.Open();
        AssertEnergyPopupOpensBetween(minSeconds: 1.8f, maxSeconds: 2.3f);
    }

    [Fact]
    public void ATapOnTheOutOfEnergyBannerOpensTheEnergyPopupSooner()
    {
        OutOfEnergyBannerPopup.Open();
        Game.Tap(Screen.Size / 2);
        AssertEnergyPopupOpensBetween(minSeconds: 0.6f, maxSeconds: 1.1f);
    }

    /// <summary>
    /// The popup must be absent at minSeconds and the only active one at maxSeconds. With 1.8 and
    /// 2.3, the second run lasts 0.5 s. Assert.Single also demands that the banner has gone by
    /// then.
    /// </summary>
    private void AssertEnergyPopupOpensBetween(float minSeconds, float maxSeconds)
    {
        Game.RunFor(minSeconds);
        Assert.False(PopupManager.IsPopupActive<EnergyPopup>());
        Game.RunFor(maxSeconds - minSeconds);
        Assert.IsType<EnergyPopup>(Assert.Single(PopupManager.GetActivePopups()));
    }

    /// <summary>
    /// The end of the bubble is an absolute Unix time in milliseconds, hence the current time plus
    /// the remaining lifetime.
    /// </summary>
    private ItemController OpenPopupOfMakeupInBubble(long remainingBubbleLifetimeMs)
    {
        var item = Game.PutItem(ItemCodes.MakeupLevel3, 3, 3);
        (item.Entity.IsBubbled, item.Entity.BubbleFinishAtTick) = (
            true,
            DateUtils.GetCurrentUnixMilliseconds() + remainingBubbleLifetimeMs
        );
        PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(item), isAutomatic: true);
        return item;
    }
}

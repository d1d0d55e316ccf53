/*
 * Asks the player to confirm popping an item's bubble, and keeps checking that the bubble still
 * exists. Initialize remembers the controller and its entity, and TryGetBubbledItem tests this
 * pair both in every frame and again on confirming. Confirming closes the popup, pops the bubble
 * and reports the answer, while the other two answers are only reported before closing.
 */
namespace RibbonRoom;

/// <summary>Asks whether to pop an item's bubble. Closes automatically when the bubble is gone.</summary>
public sealed class BubblePopPopup : BasePopup
{
    public Picture ItemImage = null!;

    private ItemController? _bubbledItem;
    /// <summary>
    /// Kept apart from the controller, so that a later comparison shows whether the controller
    /// still holds the same item.
    /// </summary>
    private ItemEntity? _bubbledItemEntity;

    public void Initialize(ItemController bubbledItem)
    {
        _bubbledItem = bubbledItem;
        _bubbledItemEntity = bubbledItem.ItemRuntimeData.ItemEntity;
        ItemImage.Sprite = bubbledItem.ItemRuntimeData.BoardItemData.Image;
    }

    public string GetItemKey() =>
        _bubbledItemEntity is null ? "" : ItemKeyConverter.CreateItemKey(_bubbledItemEntity.SetID, _bubbledItemEntity.Level);

    public override string GetNameForAnalytics() => "bubble_pin_" + GetItemKey();

    public override void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown)
    {
        // Reports the opening as not made by the player, whatever the caller passes, then appends
        // the item key to the reason that the base has set. The key is empty until Initialize has
        // run.
        base.SetOpenReason(isOpenedByPlayer: false, isBoardShown);
        SetOpenReason(GetOpenReason() + "bubble_" + GetItemKey());
    }

    public void OnConfirmClicked()
    {
        if (!TryGetBubbledItem(out var item, out var entity))
        {
            OnCloseClicked();
            return;
        }
        // Created before the bubble is popped, so that the report holds the remaining time and the
        // prices as they were at the click.
        var bubbleReport = CreateBubblePoppedReport(item, entity);
        Log.RunAndLogErrors(OnCloseClicked);
        EventBus<AnalyticsEvents.BubblePopped>.Raise(bubbleReport);
        Log.RunAndLogErrors(() => SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop));
        item.Bubble.PopForPlayer();
        ReportResponse("Break");
    }

    private static AnalyticsEvents.BubblePopped CreateBubblePoppedReport(ItemController item, ItemEntity entity)
    {
        int initialSeconds = item.Board.BoardData.BubblesConfig.BubbleTimeSeconds;
        // BubbleFinishAtTick is compared with Unix milliseconds, so the difference is divided by
        // 1000. The cast drops the fraction: 12,900 ms left are reported as 12 seconds.
        int remainingSeconds = (int)((entity.BubbleFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000);
        var bubbleConfig = item.Board.BoardData.GetBubbleConfig(entity.ToItemInfo());
        return new(
            item.ItemRuntimeData.BoardItemData,
            Reason: "pin",
            BubbleSpawnReason: entity.BubbleSpawnTrigger,
            initialSeconds,
            remainingSeconds,
            InitialGemPrice: item.ItemRuntimeData.InitialBubbleGemPrice,
            CurrentGemPrice: bubbleConfig.ReqGemToSkip
        );
    }

    public void OnCancelClicked() => ReportAndClose("Cancel");

    public void OnDismissClicked() => ReportAndClose("Dismiss");

    protected override void UpdateEveryFrame()
    {
        // A bubble that ends during the opening animation closes the popup only after the
        // animation. OnConfirmClicked therefore does its own check.
        if (IsOpeningAnimationFinished && !TryGetBubbledItem(out _, out _))
            OnCloseClicked();
    }

    // Finds the item in the bubble. Returns false if the bubble is gone. The pooled controller may already belong to another item.
    private bool TryGetBubbledItem(out ItemController item, out ItemEntity entity)
    {
        (item, entity) = (_bubbledItem!, _bubbledItemEntity!);
        // The controller must be alive before its data is read. At exactly the finish time the
        // bubble already counts as gone.
        return item.IsAlive()
            && item.ItemRuntimeData?.ItemEntity == entity
            && entity.IsBubbled
            && DateUtils.GetCurrentUnixMilliseconds() < entity.BubbleFinishAtTick;
    }

    private void ReportAndClose(string response)
    {
        ReportResponse(response);
        OnCloseClicked();
    }

    private void ReportResponse(string response) =>
        EventBus<AnalyticsEvents.PopupQuestionAnswered>.Raise(new(GetNameForAnalytics(), response));
}

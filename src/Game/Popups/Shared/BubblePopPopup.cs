namespace RibbonRoom;

/// <summary>Asks whether to break an item's bubble, and leaves by itself when the bubble does.</summary>
public sealed class BubblePopPopup : BasePopup
{
    public Picture ItemImage = null!;

    private ItemController? _selectedItem;
    private ItemEntity? _entity;

    public void Initialize(ItemController selectedItem)
    {
        (_selectedItem, _entity) = (selectedItem, selectedItem.ItemRuntimeData.ItemEntity);
        ItemImage.Sprite = selectedItem.ItemRuntimeData.BoardItemData.Image;
    }

    public string GetItemID() => _entity is null ? "" : StringUtils.ParseItemInfoSetIDAndLevel(_entity.SetID, _entity.Level);

    public override string GetName() => "bubble_pin_" + GetItemID();

    public override void SetTrigger(bool isUserClick, bool isGameplay)
    {
        base.SetTrigger(isUserClick: false, isGameplay);
        SetTrigger(GetTrigger() + "bubble_" + GetItemID());
    }

    public void ConfirmClicked()
    {
        if (!HasBubble(out var item, out var entity))
        {
            ClosePopupClick();
            return;
        }
        entity.RemoveBubble();
        int lifetime = CurrentGame.Balance.BalanceBubbleConfig.BubbleTimeSeconds;
        int remaining = (int)((entity.BubbleFinishAtTick - DateUtils.CurrentMillisecond()) / 1000);
        item.Board.BoardData.GetItemBubbleData(entity, out var bubble);
        ClosePopupClick();
        EventBus<ReportEvent.BubbleItemPop>.Raise(
            new(
                item.ItemRuntimeData.BoardItemData,
                "pin",
                entity.BubbleSpawnTrigger,
                lifetime,
                remaining,
                item.ItemRuntimeData.SpawnBubbleGemCount,
                bubble.ReqGemToSkip
            )
        );
        SoundRaiser.Raise(SoundController.Sounds.BoardItemBubblePop);
        item.Board.EndBubble(item, byHand: true);
        Respond("Break");
    }

    public void CancelClicked() => Decline("Cancel");

    public void DismissClicked() => Decline("Dismiss");

    protected override void UpdateTick()
    {
        if (IsOpeningAnimationFinished && !HasBubble(out _, out _))
            ClosePopupClick();
    }

    // Items are pooled: the controller may live on with another item in it.
    private bool HasBubble(out ItemController item, out ItemEntity entity)
    {
        (item, entity) = (_selectedItem!, _entity!);
        return item.IsAlive()
            && item.ItemRuntimeData?.ItemEntity == entity
            && entity.IsBubbled
            && DateUtils.CurrentMillisecond() < entity.BubbleFinishAtTick;
    }

    private void Decline(string response)
    {
        Respond(response);
        ClosePopupClick();
    }

    private void Respond(string response) => EventBus<ReportEvent.PopUpResponse>.Raise(new(GetName(), response));
}

/*
 * Merges one board item into another. MergeItemInto lets ApplyRoomChange store the merge in the
 * save, and ShowMerge then replaces both old views with one built from the saved result. If either
 * step throws, ApplyRoomChange redraws the board from the save.
 */
namespace RibbonRoom;

public sealed partial class MiniBoardProgressionController
{
    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        if (AreItemMovesBlocked)
            return;
        var from = Grid.GetPosition(item.Entity.BoardIndex)!;
        var to = Grid.GetPosition(target.Entity.BoardIndex)!;
        ApplyRoomChange(
            room => room.MergeItems(from.SavedPosition, to.SavedPosition, merged.ToItemInfo()),
            change => ShowMerge(from, to, change.UnboxedItems)
        );
    }

    private void ShowMerge(MiniBoardPosition from, MiniBoardPosition to, List<MiniBoardItemEntity> unboxedItems)
    {
        // Read before RemoveItemView clears to.Item, because the effects and sound below depend on
        // the old target's jelly and level.
        var target = to.Item!.Entity;
        MergeParticleController.HideMergePartnerRing();
        if (target.IsJelly)
            MergeParticleController.PlayJellyBreakEffect(to.Item.Node.WorldPosition);
        RemoveItemView(from);
        // Must come before CreateItemView, which overwrites to.Item and would lose the old view.
        RemoveItemView(to);
        var merged = CreateItemView(to);
        PlayMergedItemAppearance(merged, onCompleted: () => { });
        SelectItem(merged);
        if (!target.IsJelly)
            MergeParticleController.PlayMergeBurst(merged);
        SoundEffects.Play(
            target.IsJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge,
            target.Level
        );
        foreach (var item in unboxedItems)
            Grid.GetPosition(item.BoardIndex)!.Item!.ShowWithoutBox();
    }
}

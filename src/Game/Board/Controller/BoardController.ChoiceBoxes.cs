/*
 * Swaps a choice box for the item that was chosen from it, changing the saved position before the
 * views and then saving the player data.
 */
namespace RibbonRoom;

public partial class BoardController
{
    public void ReplaceChoiceBoxWithItem(ItemController choiceBox, BoardItemData chosenItem)
    {
        if (!choiceBox.IsOnBoard)
            return;
        // The entity is kept because its text becomes the origin of the new item.
        var box = choiceBox.Entity;
        var position = choiceBox.GetBoardPosition();
        BoardPositionEntity.SetItems((position.SavedPosition, ItemEntityFactory.Create(chosenItem.ToItemInfo(), $"{box}")));
        ShowItemRemoval(choiceBox);
        ShowSavedItem(position, ItemOrigin.Unpacked);
        SavePlayerData();
        PlaySpawnerVanishEffect(BoardParticleData.SetPickBoxParticle, position.Cell.Node.WorldPosition);
    }
}

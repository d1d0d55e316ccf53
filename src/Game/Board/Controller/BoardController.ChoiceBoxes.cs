namespace RibbonRoom;

public partial class BoardController
{
    public void ReplaceChoiceBoxWithItem(ItemController choiceBox, BoardItemData chosenItem)
    {
        if (!choiceBox.IsOnBoard)
            return;
        var box = choiceBox.Entity;
        var position = choiceBox.GetBoardPosition();
        RemoveItem(choiceBox);
        AddItem(ItemEntityFactory.Create(chosenItem.ToItemInfo(), $"{box}", position.Coordinate), ItemOrigin.Unpacked);
        SavePlayerData();
        PlaySpawnerVanishEffect(BoardParticleData.SetPickBoxParticle, position.Cell.Node.WorldPosition);
    }
}

/*
 * Holds what the panels share; Initialize has to run before InitializeItem, because Controller and
 * BoardData are null until then, while Player and Balance are looked up at each use.
 */
namespace RibbonRoom;

/// <summary>One of the panels of the strip under the board.</summary>
public abstract class InfoArea : BaseSubscriber
{
    protected InfoAreaController Controller { get; private set; } = null!;
    protected BoardData BoardData { get; private set; } = null!;

    protected static BoardEntity Player => CurrentGame.Player!;
    protected static BalanceValues Balance => CurrentGame.Balance;

    public void Initialize(InfoAreaController controller, BoardData boardData)
    {
        Controller = controller;
        BoardData = boardData;
    }

    public abstract void InitializeItem(ItemController item);
}

namespace VevazAzovaz.Board;

/// <summary>Brings a booster to its target and has the board apply it.</summary>
public partial class BoosterAnimationController : BaseSubscriber
{
    public BoardController BoardController => Node.GetInParents<BoardController>()!;

    public void Play(BoosterItemController booster, ItemController target)
    {
        switch ((BoosterType)booster.BoosterItemData.ID)
        {
            case BoosterType.Axe: BoardController.ProcessSplit(target); break;
            case BoosterType.Wand: BoardController.ProcessUpgrade(target); break;
            case BoosterType.Charger: BoardController.ProcessCharger(target); break;
            case BoosterType.Dart: BoardController.ProcessDart(target); break;
        }
        EventBus<BoardEvent.BoosterAnimationCompleted>.Raise(new());
    }
}

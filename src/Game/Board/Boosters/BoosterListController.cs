/*
 * Hands the booster buttons their data when a board is initialized, then registers their images as
 * the places where flying boosters land. Button and data are matched by position alone, so both
 * lists must have the same order.
 */
namespace RibbonRoom;

/// <summary>The tray of booster buttons below the board.</summary>
public sealed class BoosterListController : BaseSubscriber, IEventReceiver<BoardEvent.InitializeBoard>
{
    /// <summary>In the order of the boosters' ids.</summary>
    public List<BoosterItemController> BoosterItemControllers = [];

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        var boosters = e.BoardData.BoosterItemList;
        if (!e.BoardData.ShowBoosters)
        {
            Node.SetActive(false);
        }
        else if (boosters.Count != BoosterItemControllers.Count)
        {
            // Zip would silently stop at the shorter list, so unequal counts are caught here and
            // no button is initialized.
            LogManager.LogWarning("invalid booster entity and controller count!");
        }
        else
        {
            foreach (var (button, data) in BoosterItemControllers.Zip(boosters))
                button.Initialize(data, e.BoardEntity, e.EventEntity, e.BoardData);
            // Must follow the loop, because a button's ID reads the data that Initialize gives it.
            MasterController.Instance.Flights.AnimationEndTargets.SetBoosters(
                BoosterItemControllers.Select(button => (button.ID, button.BoosterItemImage.Node))
            );
        }
    }
}

namespace RibbonRoom;

/// <summary>The tray of booster buttons below the board.</summary>
public sealed class BoosterListController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<BoardEvent.SendOutButtonBoosters>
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
            LogManager.LogWarning("invalid booster entity and controller count!");
        }
        else
        {
            foreach (var (button, data) in BoosterItemControllers.Zip(boosters))
                button.Initialize(data, e.BoardEntity, e.EventEntity, e.BoardData);
            MasterController.Instance.MasterAnimationController.AnimationEndTargets.SetBoosters(
                BoosterItemControllers.Select(button => (button.ID, button.BoosterItemImage.Node))
            );
        }
    }

    /// <summary>A bought pack shows itself in the middle of the screen and flies to its button.</summary>
    public void OnEvent(BoardEvent.SendOutButtonBoosters e)
    {
        if (!Node.Active || BoosterItemControllers.Find(button => button.ID == e.BoosterID) is not { } button)
            return;
        var pack = Flier.Create<AnimatedRewardBooster>(Node, Node.GetInParents<ScreenSpace>()!.Node.WorldRect.Center);
        var hold = ScreenInput.Hold(pack);
        SortingLayerManager.SetObjectSortingData(pack.Node, SortingLayer.TopLayer, 0);
        pack.Initialize(Prize.Booster(button.ID, button.BoosterItemData.PackCount), button.BoosterItemImage.Node, delay: 0, () =>
        {
            EventBus<BoardEvent.RewardBoosterArrived>.Raise(new(e.BoosterID, UpdateAll: false));
            hold.Dispose();
        });
    }
}

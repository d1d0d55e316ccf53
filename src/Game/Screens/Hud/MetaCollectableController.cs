using Flight = RibbonRoom.AnimatedRewardItemRunTimeData.SingleAnimatedRewardRunTimeData;

namespace RibbonRoom;

/// <summary>The home screen's top bar, which also sends on their way the rewards that are granted there.</summary>
public class MetaCollectableController
    : BaseCollectableController,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<MetaEvent.SendOutMetaPurchaseRewards>,
        IEventReceiver<BoardEvent.EnergyRefillSuccess>,
        IEventReceiver<MetaEvent.SendNewItemBoxReward>
{
    private const float NewItemBoxSeconds = 1.7f;

    public SettingsButtonController SettingsButtonController = null!;
    public MetaVisitIconController MetaVisitIconController = null!;

    public override bool IsMeta => true;

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (e.IsEventBoard)
            return;
        SetAnimationTargets();
        AvatarButtonController!.Initialize(e.LevelData, e.BoardEntity, e.BoardData);
        Initialize(e, eventEntity: null);
        MasterController.Instance.HasWaitingAnimationForMeta = false;
    }

    public void OnEvent(MetaEvent.SendOutMetaPurchaseRewards e)
    {
        if (BoardData != null)
            ProcessPurchaseRewards(e.PackageID, e.Paid, BoardData);
    }

    public void OnEvent(BoardEvent.EnergyRefillSuccess e)
    {
        if (!e.IsMeta)
            return;
        var energy = RewardData.GetCollectableRewardData(BoardData!, BoardData!.EnergySetID, e.Amount, last: true);
        Fly([energy], new() { isPrizeWheel = true });
    }

    public void OnEvent(MetaEvent.SendNewItemBoxReward e)
    {
        FlyNewItemBoxes([e.ItemBox]);
        // What follows is part of the same show, so nothing else begins in between.
        var show = Lessons.AreWaiting ? ScreenInput.Hold(this) : ScreenInput.Show(this);
        Tween.After(NewItemBoxSeconds, Flights.HandleWaitingRewards, Node).OnKill(show.Dispose);
    }

    public void FlyNewItemBoxes(List<ItemInfo> boxes) =>
        Flights.InitializeRewardAnimations(
            new()
            {
                rewardDataList =
                [
                    .. boxes.Select(
                        (box, i) => RewardData.GetItemRewardData(BoardData!, box.SetID, box.Level, 1, last: i == boxes.Count - 1)
                    ),
                ],
                singleRunTimeData = new() { newItemBox = true },
            }
        );

    protected override int LandingsPerStars(CounterKind currency) => currency == CounterKind.Coin ? 1 : 2;

    private static void Fly(List<RewardData> rewards, Flight flight) =>
        Flights.InitializeRewardAnimations(new() { rewardDataList = rewards, singleRunTimeData = flight with { inputActiveEnd = true } });
}

/*
 * Handles the tray's events and animates its picture and arrow. The start of a reward animation
 * only settles room and pulse, and its end redraws everything through UpdateUI; both are skipped
 * while the tray is disabled, as are Redraw and OpenEmpty. ArrangeRewardAnimation decides whether
 * the picture's loop runs, and SlowCloseRewardLoop leads back to it after an item is taken.
 */
namespace RibbonRoom;

public partial class RewardsController
    : IEventReceiver<EntityUpdateEvent.RewardAnimationStatusChange>,
        IEventReceiver<EntityUpdateEvent.RewardAreaUIUpdate>,
        IEventReceiver<BoardEvent.UpdateLastRewardUIFromRewardArea>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>,
        IEventReceiver<CollectibleEvent.GetCollectibleImages>
{
    private const float LoopDelay = 0.5f;
    private const float SlowCloseSeconds = 0.2f;
    private const float ArrowSeconds = 1;

    public AnimationLoop RewardAnimationLoop = null!;
    public Node Arrow = null!;
    public float ArrowDrop;

    private Tween? _rewardSequenceLoop;

    public void OnEvent(EntityUpdateEvent.RewardAnimationStatusChange e)
    {
        if (IsRewardsControllerDisabled)
            return;
        if (e.IsStart)
            UpdateRoom();
        else
            UpdateUI();
    }

    public void OnEvent(EntityUpdateEvent.RewardAreaUIUpdate e) => Redraw();

    /// <summary>Keeps its place in the strip, though nothing lies in it.</summary>
    public void OpenEmpty()
    {
        // The room lasts only until the next UpdateUI or UpdateRoom, which gives it up again if no
        // item has come.
        if (!IsRewardsControllerDisabled)
            SetRoomTaken(true);
    }

    public void OnEvent(BoardEvent.UpdateLastRewardUIFromRewardArea e) => ShowTopItem();

    public void OnEvent(CameraEvent.CameraChangeCompleted e) =>
        ArrangeRewardAnimation(e.CurrentCamera == e.CameraController.GameplayCamera, isCameraChange: true);

    public void OnEvent(CollectibleEvent.GetCollectibleImages e)
    {
        if (e.Type == CounterKind.RecurringEvent)
            e.CollectableTarget(RewardImage.Node);
    }

    private void Redraw()
    {
        if (!IsRewardsControllerDisabled)
            UpdateUI();
    }

    private void ArrangeRewardAnimation(bool enable, bool isCameraChange)
    {
        // A killed tween may still be in the field, and SlowCloseRewardLoop relies on this check:
        // its KillTweens is what lets the loop start again here.
        if (enable && _rewardSequenceLoop is { IsKilled: false })
            return;
        RewardImage.Node.KillTweens();
        RewardImage.Node.SetScale(1);
        _rewardSequenceLoop = enable ? RewardAnimationLoop.StartAnim(RewardImage.Node).Delay(isCameraChange ? 0 : LoopDelay) : null;
    }

    private void SlowCloseRewardLoop()
    {
        RewardImage.Node.KillTweens();
        // Once the last item has gone the count is 0, and the picture just stays at scale 1.
        RewardImage
            .Node.ScaleTo(1, SlowCloseSeconds)
            .OnComplete(() => ArrangeRewardAnimation(GetActiveRewards().Count > 0, isCameraChange: false));
    }

    private void StartArrow() =>
        Arrow.MoveAnchored(Arrow.AnchoredPosition - new Vector2(0, ArrowDrop), ArrowSeconds).With(Ease.OutSine).Loops(-1, yoyo: true);
}

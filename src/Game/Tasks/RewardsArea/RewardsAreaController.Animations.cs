/*
 * Handles the rewards area's events and moves its picture and arrow. The events that update the
 * whole area do nothing while it is disabled; those for the top item, the camera and the counter
 * icon don't check for that. SetRewardPulsing starts and stops the picture's pulse, and
 * RestartRewardPulse first eases the picture back to its normal size.
 */
namespace RibbonRoom;

public partial class RewardsAreaController
    : IEventReceiver<PlayerDataEvents.RewardAnimationToggled>,
        IEventReceiver<PlayerDataEvents.UpdateRewardsArea>,
        IEventReceiver<BoardEvents.UpdateTopRewardsAreaItem>,
        IEventReceiver<CameraEvents.CameraChangeCompleted>,
        IEventReceiver<CurrencyCounterEvents.FindCurrencyCounterIcon>
{
    private const float RewardLoopDelaySeconds = 0.5f;
    private const float RewardScaleBackSeconds = 0.2f;
    private const float ArrowMoveSeconds = 1;

    public AnimationPreset RewardPulseLoop = null!;
    public Node Arrow = null!;
    public float ArrowMoveDistance;

    /// <summary>
    /// RestartRewardPulse kills this tween but leaves it in the field, so a live pulse is told by
    /// IsKilled and not by null alone.
    /// </summary>
    private Tween? _rewardPulse;

    public void OnEvent(PlayerDataEvents.RewardAnimationToggled e)
    {
        if (IsAreaDisabled)
            return;
        if (e.IsPlaying)
            UpdateReservedSpace();
        else
            UpdateRewardsArea();
    }

    public void OnEvent(PlayerDataEvents.UpdateRewardsArea e) => UpdateAreaIfEnabled();

    /// <summary>Reserves the area's space in the strip before the first item arrives.</summary>
    public void ReserveSpaceForNewItem()
    {
        if (!IsAreaDisabled)
            SetSpaceReserved(true);
    }

    public void OnEvent(BoardEvents.UpdateTopRewardsAreaItem e) => ShowTopItem();

    public void OnEvent(CameraEvents.CameraChangeCompleted e) =>
        SetRewardPulsing(e.CurrentCamera == e.CameraController.BoardCamera, isCameraChange: true);

    public void OnEvent(CurrencyCounterEvents.FindCurrencyCounterIcon e)
    {
        if (e.Currency == CounterKind.RecurringEvent)
            e.IconFoundCallback(RewardImage.Node);
    }

    private void UpdateAreaIfEnabled()
    {
        if (!IsAreaDisabled)
            UpdateRewardsArea();
    }

    private void SetRewardPulsing(bool isPulsing, bool isCameraChange)
    {
        if (isPulsing && _rewardPulse is { IsKilled: false })
            return;
        // Tweens still on the picture would go on changing its scale after it is set to 1.
        RewardImage.Node.KillTweens();
        RewardImage.Node.SetScale(1);
        _rewardPulse = isPulsing
            ? RewardPulseLoop.StartAnimation(RewardImage.Node).SetDelay(isCameraChange ? 0 : RewardLoopDelaySeconds)
            : null;
    }

    private void RestartRewardPulse()
    {
        RewardImage.Node.KillTweens();
        // The items are counted when the scaling ends, so an area emptied within those 0.2 seconds
        // doesn't pulse again.
        RewardImage
            .Node.ScaleTo(1, RewardScaleBackSeconds)
            .OnComplete(() => SetRewardPulsing(GetRewardsAreaItems().Count > 0, isCameraChange: false));
    }

    /// <summary>
    /// The target is worked out from the arrow's present place and the loop has no end, so a second
    /// call would start from a shifted place.
    /// </summary>
    private void StartArrowAnimation() =>
        Arrow
            .MoveAnchored(Arrow.AnchoredPosition - new Vector2(0, ArrowMoveDistance), ArrowMoveSeconds)
            .SetEase(Ease.OutSine)
            .SetLoops(-1, yoyo: true);
}

/*
 * Keeps the rewards area in step with reward animations, save updates and screen changes, and runs
 * its pulse and arrow. Update events end in UpdateRewardsArea unless the area is disabled, while a
 * starting reward animation only reserves the space. These paths and the screen change set the
 * pulse through SetRewardPulsing; taking an item goes through RestartRewardPulse, which scales the
 * picture back first.
 */
namespace RibbonRoom;

public partial class RewardsAreaController
    : IEventReceiver<PlayerDataEvents.RewardAnimationStartedOrEnded>,
        IEventReceiver<PlayerDataEvents.UpdateRewardsArea>,
        IEventReceiver<BoardEvents.UpdateTopItemInRewardsArea>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    private const float RewardPulseDelaySeconds = 0.5f;
    private const float RewardScaleResetSeconds = 0.2f;
    private const float ArrowMoveSeconds = 1;

    public AnimationPreset RewardPulseAnimation = null!;
    public Node ArrowTowardsBoard = null!;
    public float ArrowMoveDistance;

    private Tween? _rewardPulse;

    public void OnEvent(PlayerDataEvents.RewardAnimationStartedOrEnded e)
    {
        if (IsAreaDisabled)
            return;
        // Until the animation ends, this path leaves the item's picture and count alone, as the
        // item may still be flying.
        if (e.IsPlaying)
            ReserveSpaceIfPlayerHasReward();
        else
            UpdateRewardsArea();
    }

    public void OnEvent(PlayerDataEvents.UpdateRewardsArea e) => UpdateAreaIfEnabled();

    /// <summary>
    /// Updates the area. Call this within a change of the save, before it grants rewards. An event would arrive only after the change, and
    /// the area would then count rewards that are still flying to it.
    /// </summary>
    public void UpdateBeforeRewardsAreGranted()
    {
        // Registered for an undone change as well, because the area drawn now would then no longer
        // match the save.
        SaveChanges.RunIfUndone(UpdateAreaIfEnabled);
        Log.RunAndLogErrors(UpdateAreaIfEnabled);
    }

    /// <summary>Reserves the area's space in the strip before the first item arrives.</summary>
    public void ReserveSpaceForNewItem()
    {
        if (!IsAreaDisabled)
            SetSpaceReserved(true);
    }

    public void OnEvent(BoardEvents.UpdateTopItemInRewardsArea e) => ShowItemOnTopOfStack();

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e) =>
        SetRewardPulsing(e.CameraOfNewScreen == e.CameraController.BoardCamera, isImmediate: true);

    private void UpdateAreaIfEnabled()
    {
        if (!IsAreaDisabled)
            UpdateRewardsArea();
    }

    private void SetRewardPulsing(bool isPulsing, bool isImmediate)
    {
        // Each UpdateRewardsArea comes through here, so a live pulse is left running instead of
        // starting over with its delay.
        if (isPulsing && _rewardPulse is { IsKilled: false })
            return;
        RewardImage.Node.KillTweens();
        RewardImage.Node.SetScale(1);
        _rewardPulse = isPulsing
            ? RewardPulseAnimation.StartAnimation(RewardImage.Node).SetDelay(isImmediate ? 0 : RewardPulseDelaySeconds)
            : null;
    }

    private void RestartRewardPulse()
    {
        RewardImage.Node.KillTweens();
        // With items left, the pulse starts 0.2 + 0.5 = 0.7 seconds after the call; with none, the
        // picture rests at scale 1.
        RewardImage
            .Node.ScaleTo(1, RewardScaleResetSeconds)
            .OnComplete(() => SetRewardPulsing(GetRewardsAreaItems().Count > 0, isImmediate: false));
    }

    private void StartArrowAnimation() =>
        ArrowTowardsBoard
            .MoveToAnchoredPosition(ArrowTowardsBoard.AnchoredPosition - new Vector2(0, ArrowMoveDistance), ArrowMoveSeconds)
            .SetEase(Ease.OutSine)
            .SetLoops(-1, yoyo: true);
}

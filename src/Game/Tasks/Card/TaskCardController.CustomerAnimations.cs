/*
 * Moves the customer figure on a task card from one animation state to the next, and runs the
 * ready frame, the done button and the glow around it. A new customer comes in through
 * UpdateGoalsAndPlayAppearAnimations, which resets the view, refreshes the goals, opens the goals
 * panel and then raises the figure; when that clip ends, PlayIdleAnimation picks the waiting
 * state. Clips start in SetCharacterState, whose guard reads _cardState and IsCompleted. The guard
 * refuses a switch to the current state, so code that must replay a state stores None first.
 */
namespace RibbonRoom;

public partial class TaskCardController : IAnimatedOnScreenChange
{
    public Figure CharacterFigure = null!;
    public Clip MaskOfLeavingCharacter = null!;
    public Particles TaskReadyParticles = null!;
    public Particles ThanksParticles = null!;
    public AnimationPreset GoalsPanelAppearAnimation = null!;
    public AnimationPreset GoalsPanelLeaveAnimation = null!;

    /// <summary>
    /// Holds the state last asked for, not whether the node is active: while the button is still
    /// popping out, this is already false.
    /// </summary>
    private bool _isDoneButtonShown;

    /// <summary>
    /// None has no clip and only makes the next switch count as a change. Empty holds the appear
    /// clip at speed 0, so a later Up can start from it.
    /// </summary>
    protected enum CharacterState
    {
        None,
        Empty,
        Up,
        Idle,
        Happy,
        Down,
    }

    /// <summary>
    /// Read at the moment the appear clip ends, so goals that become satisfied during the clip
    /// still lead to Happy.
    /// </summary>
    private CharacterState CharacterStateWhileWaiting => _cardState.AreGoalsSatisfied ? CharacterState.Happy : CharacterState.Idle;

    private Node GoalsPanelNode => GoalsPanelImage.Node;

    public void SetCharacter(int characterIndex, string characterArtName)
    {
        CharacterIndex = characterIndex;
        CharacterFigure.Art = characterArtName;
    }

    public void PlayScreenChangeAnimation(bool isAppearing)
    {
        if (IsCompleted || !ContentNode.Active)
            return;
        // Does not play the appear animation again if the customer is already visible.
        bool isStanding = _cardState.CharacterState is CharacterState.Up or CharacterState.Idle or CharacterState.Happy;
        if (isAppearing && isStanding)
            return;
        // Without this, a customer who is already Empty would be refused the switch to Empty.
        if (!isAppearing)
            _cardState.CharacterState = CharacterState.None;
        SetCharacterState(isAppearing ? CharacterState.Up : CharacterState.Empty);
    }

    public void PlayIdleAnimation()
    {
        // Must be set before the restart, because the guard refuses Idle and Happy until it is
        // true. The restart then replaces Up with None, since Up would block them too.
        _cardState.IsAppearAnimationFinished = true;
        RestartCharacterAnimation(CharacterStateWhileWaiting);
    }

    public void ResetCardView()
    {
        MaskOfLeavingCharacter.Enabled = false;
        RestartCharacterAnimation(CharacterState.Empty);
        GoalViews.ForEach(view => view.ResetGoalView());
        // Brings the remembered button state back to false. This may start a pop-out or return
        // early, so the node is switched off directly afterwards.
        UpdateReadyFrameAndDoneButton(isReady: false);
        DoneButtonNode.SetActive(false);
        // A tween that is still running would overwrite the position and scale set below.
        GoalsPanelNode.KillTweens();
        GoalsPanelNode.AnchoredPosition = Vector2.Zero;
        GoalsPanelNode.SetScale(1);
    }

    // Plays the state's animation from its start, even if the character is already in this state.
    private void RestartCharacterAnimation(CharacterState state)
    {
        _cardState.CharacterState = CharacterState.None;
        SetCharacterState(state);
    }

    /// <summary>
    /// The frame stays on a completed card even with isReady false, while the button needs a card
    /// that is ready and not yet completed.
    /// </summary>
    public void UpdateReadyFrameAndDoneButton(bool isReady)
    {
        TaskReadyFrame.SetActive(isReady || IsCompleted);
        bool isButtonShown = isReady && !IsCompleted;
        // Goal updates call this repeatedly; returning here keeps them from restarting the pop or
        // the pulsing of a button that is already right.
        if (isButtonShown == _isDoneButtonShown)
            return;
        _isDoneButtonShown = isButtonShown;
        // Stops a pop-out that is still under way, so that it does not work against the pop-in
        // started below.
        DoneButtonNode.KillTweens();
        if (!isButtonShown)
        {
            AnimationPreset.HideWithPop(DoneButtonNode);
            return;
        }
        DoneButtonNode.SetActive(true);
        AnimationPreset
            .GetByName("PopIn")
            .StartAnimation(DoneButtonNode)
            .OnComplete(() => AnimationPreset.GetByName("ScrollableAreaTaskGoScale").StartAnimation(DoneButtonNode));
    }

    /// <summary>
    /// On a special task's card with one view, goal index 2 is reduced to view 0, so its deliveries
    /// all burst at the same picture.
    /// </summary>
    public void PlayGoalDeliveredAnimation(int goalIndex)
    {
        var view = GetGoalView(goalIndex);
        view.PlayItemDeliveredAnimation();
        VisualEffects.Play("HitBurst", view.ItemImage.Node.WorldPosition);
    }

    /// <summary>
    /// Returns the view of a goal. The card of a special task has only one view, which is used for all goals of the task.
    /// </summary>
    public TaskGoalView GetGoalView(int index) => GoalViews[Math.Min(index, GoalViews.Count - 1)];

    protected override void UpdateEveryFrame()
    {
        // Derived from the state in each frame, so code that changes the state need not touch the
        // particles. They start only on the change from off to on.
        bool glows = _cardState.CharacterState == CharacterState.Happy && !IsCompleted;
        if (glows == TaskReadyParticles.Node.Active)
            return;
        TaskReadyParticles.Node.SetActive(glows);
        if (glows)
            TaskReadyParticles.Play();
    }

    protected void UpdateGoalsAndPlayAppearAnimations(bool animatesGoalsPanelAndRewards)
    {
        ResetCardView();
        // Has to follow the reset, which sets the scale to 1. A height of 0 lets the panel unfold;
        // otherwise it starts at full size.
        GoalsPanelNode.Scale = new Vector2(1, animatesGoalsPanelAndRewards ? 0 : 1);
        UpdateGoalViewsAndSortOrder();
        RewardsPanel.SetPanelVisible(isVisible: true, animatesGoalsPanelAndRewards);
        // The customer rises only after the panel's animation. By then the goals have been
        // compared, so the state that follows the appear clip matches them.
        GoalsPanelAppearAnimation.StartAnimation(GoalsPanelNode).OnComplete(() => SetCharacterState(CharacterState.Up));
    }

    // The appear animation is not interrupted, because it selects the idle or happy state itself when it ends. Only a reset of the card or
    // the customer's leaving can end it early.
    protected void SetCharacterState(CharacterState state)
    {
        if (!CanSwitchToCharacterState(state))
            return;
        _cardState.CharacterState = state;
        switch (state)
        {
            case CharacterState.Empty:
                var stoppedClip = CharacterFigure.PlayClip("UP_ANIM");
                stoppedClip.Speed = 0;
                stoppedClip.PoseBlendSeconds = 0;
                break;
            case CharacterState.Up:
                // The only way out of Up into a waiting state, as the guard refuses Idle and Happy
                // while Up is stored.
                CharacterFigure.PlayClip("UP_ANIM").EndReached += _ => PlayIdleAnimation();
                break;
            case CharacterState.Idle:
                // Plays the animation at a random speed for each customer. Otherwise all of them would nod at the same time.
                CharacterFigure.PlayClip("IDLE_ANIM", loop: true).Speed = Rng.PickInRangeForVisualEffect(0.8f, 1.2f);
                break;
            case CharacterState.Happy:
                // The reaction plays once, and the happy loop waits in the queue behind it.
                CharacterFigure.PlayClip("REACTION_ANIM");
                CharacterFigure.QueueClip("HAPPY_ANIM", loop: true);
                break;
            case CharacterState.Down:
                CharacterFigure.PlayClip("DOWN_ANIM");
                break;
        }
    }

    private bool CanSwitchToCharacterState(CharacterState state)
    {
        if (state == _cardState.CharacterState)
            return false;
        // After completion only leaving is allowed, so a late goal update or screen change cannot
        // restart another clip.
        if (IsCompleted && state != CharacterState.Down)
            return false;
        bool isIdleState = state is CharacterState.Idle or CharacterState.Happy;
        // If the goals become satisfied during Up, a switch to Happy is refused here. When the
        // clip ends, PlayIdleAnimation stores None, and Happy then passes.
        bool isAppearing = !_cardState.IsAppearAnimationFinished || _cardState.CharacterState is CharacterState.Up or CharacterState.Empty;
        return !isIdleState || !isAppearing;
    }
}

/*
 * Answers each question from the current global state at the moment of the call and stores
 * nothing, so Screen is null while no board scene exists.
 */
namespace RibbonRoom;

/// <summary>Tells rules what the player sees and does.</summary>
internal sealed class PlayerView : IPlayerView
{
    public ScreenType? Screen => BoardSceneController.Instance?.ScreenNavigator?.CurrentScreen;

    public bool IsAnyPopupActive => PopupManager.IsAnyPopupActive();

    public IShownBoard? Board => CurrentGame.ShownBoard;

    public bool CanTakePayments => IAPController.CanTakePayments;

    /// <summary>
    /// The existence check comes first: an unknown step is not pending, and Player must be set only
    /// for steps that exist.
    /// </summary>
    public bool IsTutorialStepPending(TutorialStepId step) =>
        Tutorials.DoesStepExist(step) && !CurrentGame.Player!.IsTutorialStepCompleted(step);

    public long? LastPressStartedAtMs => GameRoot.Instance?.PointerPressTracker.LastPressStartedAtMs;
}

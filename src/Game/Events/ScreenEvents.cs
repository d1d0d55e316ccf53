/*
 * Carries bus messages about screens, popups, tutorial steps and bubble countdowns. Most are bare
 * signals, so a listener learns only that the moment has come.
 */
namespace RibbonRoom.ScreenEvents;

public record struct BoardInteractivityChanged(bool IsInteractive) : IBusEvent;

public record struct TutorialStepStartedOrEnded(
    bool IsTutorialActive,
    TutorialStepConfig? TutorialStepConfig = null,
    bool LeavesBoardSceneStateUnchanged = false
) : IBusEvent;

public record struct RewardPresentationClosed : IBusEvent;

public record struct SeasonPassBoughtAfterSeasonEnd : IBusEvent;

/// <summary>
/// Counterpart of PauseBubbleCountdowns; it brings the length of the pause, so that listeners need
/// not measure it themselves.
/// </summary>
public record struct ResumeBubbleCountdowns(long PauseMilliseconds) : IBusEvent;

public record struct BoardScreenOpening : IBusEvent;

public record struct PauseBubbleCountdowns : IBusEvent;

public record struct HomeCharacterInitialized : IBusEvent;

/// <summary>The game has searched for popups that are due, and none could open.</summary>
public record struct NoDuePopupFound : IBusEvent;

public record struct InterstitialAdClosed : IBusEvent;

public record struct PurchaseSuccessPopupOpened : IBusEvent;

namespace RibbonRoom;

public static partial class ScreenEvents
{
    public record struct BoardInteractivityChanged(bool IsInteractive) : IEvent;

    public record struct TutorialStepToggled(
        bool IsTutorialActive,
        TutorialStepConfig? TutorialStepConfig = null,
        bool KeepsBoardSceneState = false
    ) : IEvent;

    public record struct RewardPresentationClosed : IEvent;

    public record struct LevelUpPopupClosed(LevelUpChest Chest) : IEvent;

    public record struct SeasonPassBoughtAfterSeasonEnd : IEvent;

    public record struct ResumeBubbleCountdowns(long PauseMilliseconds) : IEvent;

    public record struct ClickedOutsideUndoButton : IEvent;

    public record struct BoardScreenOpening : IEvent;

    public record struct PauseBubbleCountdowns : IEvent;

    public record struct UndoClicked : IEvent;

    public record struct HomeCharacterInitialized : IEvent;

    public record struct OpenEventScreen(int BoardWeekId) : IEvent;

    public record struct ContinueStartup : IEvent;

    public record struct InterstitialAdClosed : IEvent;

    public record struct InventoryPopupToggled(bool IsOpened) : IEvent;

    public record struct PurchaseSuccessPopupOpened : IEvent;
}

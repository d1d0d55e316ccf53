/*
 * Declares the event bus messages about screens, popups and the state of play. BaseSubscriber
 * receives GameplayStatusUpdate and TutorialScreenStatusChange in empty virtual methods, so a
 * component overrides just those it needs.
 */
namespace RibbonRoom;

/// <summary>What happens on the screens.</summary>
public static partial class CanvasEvent
{
    public record struct GameplayStatusUpdate(bool EnableGameplay) : IEvent;

    /// <summary>
    /// With only IsTutorialActive given, the config is null and PreserveState is false, so
    /// receivers must cope with an active tutorial without a config.
    /// </summary>
    public record struct TutorialScreenStatusChange(
        bool IsTutorialActive,
        TutorialStepConfig? TutorialStepConfig = null,
        bool PreserveState = false
    ) : IEvent;

    public record struct DismissRewardsShowArea : IEvent;

    public record struct DismissLevelUpPopup(LevelChest Chest) : IEvent;

    public record struct LastChancePurchased : IEvent;

    public record struct ContinueBubbleTick(long ActiveTime) : IEvent;

    public record struct NonUndoClicked : IEvent;

    public record struct OpenGameplayRequest : IEvent;

    public record struct StopBubbleTick : IEvent;

    public record struct UndoClicked : IEvent;

    public record struct CharacterInitialized : IEvent;

    public record struct OpenEventScreen(int Index) : IEvent;

    public record struct OpenFirstScene : IEvent;

    public record struct InterstitialHidden : IEvent;

    public record struct InventoryPopupStatusChange(bool IsOpened) : IEvent;

    public record struct OpenedPurchaseSuccessPopup : IEvent;
}

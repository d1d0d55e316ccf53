/*
 * Carries notices about days, seasons, makeovers and the home screen as IEvent structs. Those
 * without fields merely signal, and a handler reads the new state elsewhere. The others bring the
 * values along.
 */
namespace RibbonRoom;

/// <summary>What happens on the home screen and in the calendar.</summary>
public static partial class MetaEvent
{
    public record struct DayChanged : IEvent;

    public record struct ActiveSeasonStatusChange : IEvent;

    public record struct ArrangeCoinSortingLayer(bool IsEnabled) : IEvent;

    public record struct MetaLevelUpdate(int NewLevel) : IEvent;

    public record struct MetaTaskCompleted : IEvent;

    public record struct RevealContinueClicked : IEvent;

    public record struct UnlockCharacterClicked(List<string> CharacterText) : IEvent;

    /// <summary>
    /// MetaTaskItem may be null, so a handler has to test it before reading the task.
    /// </summary>
    public record struct MetaZoomOutFinish(bool ChangedToHappy, MetaTaskItem? MetaTaskItem, bool IsEditOrVisit, bool TriggerInterstitial)
        : IEvent;

    public record struct FirstAdPlayed : IEvent;

    public record struct ShopConnectionInitialized : IEvent;

    /// <summary>
    /// Serves both directions; IsEnable tells them apart.
    /// </summary>
    public record struct MetaEnabled(bool IsEnable, BoardEntity BoardEntity) : IEvent;

    public record struct SpecialOfferEnded : IEvent;

    public record struct MainSceneOpened : IEvent;

    public record struct OnAvatarIconSelect(string SelectedCharacterID, bool IsLocked) : IEvent;
}

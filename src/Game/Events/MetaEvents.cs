/*
 * Carries notices about the home screen, its makeovers and the calendar as IEvent structs. The
 * type identifies the message, so DayChanged here and in MetaEvent are separate messages.
 * Subscriber and raiser must name the same one.
 */
namespace RibbonRoom;

/// <summary>Events of the home screen and the calendar.</summary>
public static partial class MetaEvents
{
    public record struct DayChanged : IEvent;

    public record struct ActiveSeasonChanged : IEvent;

    public record struct SetCoinCounterAbovePopups(bool IsAbovePopups) : IEvent;

    public record struct MetaLevelChanged(int NewLevel) : IEvent;

    public record struct MakeoverTaskCompleted : IEvent;

    public record struct MakeoverRevealContinueClicked : IEvent;

    public record struct UnlockCharacterClicked(List<string> CharacterTexts) : IEvent;

    /// <summary>
    /// MakeoverTask may be null and has to be tested first. The three flags are independent bools,
    /// so named arguments prevent a silent swap.
    /// </summary>
    public record struct MakeoverZoomOutFinished(
        bool HasCharacterBecomeHappy,
        MakeoverTask? MakeoverTask,
        bool IsEditingOrVisiting,
        bool ShowsInterstitial
    ) : IEvent;

    public record struct FirstInterstitialShown : IEvent;

    public record struct PaymentStoreConnected : IEvent;

    public record struct HomeScreenToggled(bool IsHomeScreenOpen, PlayerSave PlayerSave) : IEvent;

    public record struct SpecialOfferEnded : IEvent;

    public record struct MainSceneOpened : IEvent;

    public record struct AvatarIconSelected(string SelectedPortraitId, bool IsLocked) : IEvent;
}

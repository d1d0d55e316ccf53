namespace RibbonRoom;

/// <summary>Events of the home screen and the calendar.</summary>
public static partial class HomeScreenEvents
{
    public record struct DayChanged : IEvent;

    public record struct ActiveSeasonChanged : IEvent;

    public record struct SetCoinCounterAbovePopups(bool IsAbovePopups) : IEvent;

    public record struct CurrentCharacterChanged(int NewCharacterLevel) : IEvent;

    public record struct MakeoverTaskCompleted : IEvent;

    public record struct MakeoverRevealFinished : IEvent;

    public record struct UnlockCharacterClicked(List<string> SpeechTextKeys) : IEvent;

    public record struct MakeoverZoomOutFinished(
        bool HasCharacterBecomeHappy,
        bool IsEditingOrVisitingCharacter,
        bool ShouldShowInterstitial
    ) : IEvent;

    public record struct FirstInterstitialShown : IEvent;

    public record struct PaymentStoreConnected : IEvent;

    public record struct HomeScreenToggled(bool IsHomeScreenOpen, PlayerSave PlayerSave) : IEvent;

    public record struct SpecialOfferEnded : IEvent;

    public record struct MainSceneOpened : IEvent;

    public record struct AvatarIconSelected(string SelectedPortraitId, bool IsLocked) : IEvent;
}

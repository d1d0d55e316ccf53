// Events of the home screen and the calendar.
namespace RibbonRoom.HomeScreenEvents;

/// <summary>
/// Carries no date, so a handler has to read the new day elsewhere.
/// </summary>
public record struct DayChanged : IBusEvent;

public record struct ActiveSeasonChanged : IBusEvent;

public record struct MakeoverTaskCompleted : IBusEvent;

/// <summary>
/// Holds keys, so a handler has to look up the texts before showing them.
/// </summary>
public record struct UnlockCharacterClicked(List<string> SpeechTextKeys) : IBusEvent;

public record struct MakeoverZoomOutFinished(bool HasCharacterBecomeHappy) : IBusEvent;

public record struct FirstInterstitialShown : IBusEvent;

public record struct PaymentStoreConnected : IBusEvent;

/// <summary>
/// Reports opening and closing alike; IsHomeScreenOpen tells which.
/// </summary>
public record struct HomeScreenToggled(bool IsHomeScreenOpen, PlayerSave PlayerSave) : IBusEvent;

public record struct SpecialOfferEnded : IBusEvent;

public record struct MainSceneOpened : IBusEvent;

public record struct AvatarIconSelected(string SelectedPortraitId, bool IsLocked) : IBusEvent;

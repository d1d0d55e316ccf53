namespace RibbonRoom.EnergyMultiplierEvents;

public record struct OpenPendingMultiplierPopups : IBusEvent;

public record struct MultiplierActivated(int Multiplier) : IBusEvent;

public record struct ShownMultiplierChanged(int Multiplier) : IBusEvent;

/// <summary>
/// A lower multiplier was selected automatically, because the player no longer had enough energy for the previous one.
/// </summary>
public record struct MultiplierLowered(int Multiplier) : IBusEvent;

public record struct MultiplierPopupClosed(int SelectedMultiplier, int AnnouncedMultiplier, EnergyMultiplierPopupType PopupType)
    : IBusEvent;

namespace RibbonRoom.EnergyMultiplierEvents;

public record struct OpenPendingMultiplierPopups : IBusEvent;

public record struct MultiplierActivated(int Multiplier) : IBusEvent;

public record struct MultiplierPopupClosed(int SelectedMultiplier, int AnnouncedMultiplier, EnergyMultiplierPopupType PopupType)
    : IBusEvent;

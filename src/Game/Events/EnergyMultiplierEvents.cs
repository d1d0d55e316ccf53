namespace RibbonRoom;

public static partial class EnergyMultiplierEvents
{
    public record struct OpenPendingMultiplierPopups : IEvent;

    public record struct MultiplierActivated(int Multiplier) : IEvent;

    public record struct ShownMultiplierChanged(int Multiplier) : IEvent;

    /// <summary>The energy no longer sufficed for the selected multiplier, so a lower one was selected.</summary>
    public record struct MultiplierLowered(int Multiplier) : IEvent;

    public record struct MultiplierPopupClosed(int SelectedMultiplier, int AnnouncedMultiplier, EnergyMultiplierPopupType PopupType)
        : IEvent;
}

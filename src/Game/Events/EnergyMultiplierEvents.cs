namespace RibbonRoom;

public static partial class EnergyMultiplierEvents
{
    public record struct OpenPendingMultiplierPopups : IEvent;

    public record struct MultiplierActivated(int Multiplier) : IEvent;

    public record struct ShownMultiplierChanged(int Multiplier) : IEvent;

    /// <summary>
    /// A lower multiplier was selected automatically, because the player no longer had enough energy for the previous one.
    /// </summary>
    public record struct MultiplierLowered(int Multiplier) : IEvent;

    public record struct MultiplierPopupClosed(int SelectedMultiplier, int AnnouncedMultiplier, EnergyMultiplierPopupType PopupType)
        : IEvent;
}

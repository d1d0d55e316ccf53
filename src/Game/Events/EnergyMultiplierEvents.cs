namespace RibbonRoom;

/// <summary>Messages of the energy multiplier.</summary>
public static partial class EnergyMultiplierEvents
{
    public record struct OpenPendingMultiplierPopups : IEvent;

    public record struct MultiplierActivated(int Multiplier) : IEvent;

    public record struct ShownMultiplierChanged(int Multiplier) : IEvent;

    /// <summary>The energy no longer paid for the player's choice, so a lower one holds from now on.</summary>
    public record struct MultiplierLowered(int Multiplier) : IEvent;

    public record struct PopupClosed(int SelectedMultiplier, int UnlockedMultiplier, EnergyMultiplierPopupType PopupType) : IEvent;
}

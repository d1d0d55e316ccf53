namespace RibbonRoom.EnergyMultiplierEvents;

/// <summary>
/// A lower multiplier was selected automatically, because the player no longer had enough energy for the previous one.
/// </summary>
public record struct MultiplierLowered(int Multiplier) : IBusEvent;

public record struct ShownMultiplierChanged(int Multiplier) : IBusEvent;

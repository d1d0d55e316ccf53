namespace RibbonRoom.EnergyMultiplierEvents;

/// <summary>The player has chosen another multiplier, or the energy was no longer enough for the previous one.</summary>
public record struct MultiplierChanged(int Multiplier) : IBusEvent;

/// <summary>The spawners must show this multiplier. Also raised while the player compares multipliers in the popup.</summary>
public record struct ShownMultiplierChanged(int Multiplier) : IBusEvent;

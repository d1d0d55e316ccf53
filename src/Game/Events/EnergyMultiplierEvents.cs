namespace RibbonRoom.EnergyMultiplierEvents;

public record struct OpenPendingMultiplierPopups : IBusEvent;

public record struct MultiplierActivated(int Multiplier) : IBusEvent;

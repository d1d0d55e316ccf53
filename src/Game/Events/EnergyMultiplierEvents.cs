/*
 * Sends the multiplier along, so receivers need not look it up.
 */
namespace RibbonRoom.EnergyMultiplierEvents;

public record struct MultiplierActivated(int Multiplier) : IBusEvent;

/*
 * Tells listeners the new character level, but not the previous one.
 */
namespace RibbonRoom.HomeScreenEvents;

public record struct CurrentCharacterChanged(int NewCharacterLevel) : IBusEvent;

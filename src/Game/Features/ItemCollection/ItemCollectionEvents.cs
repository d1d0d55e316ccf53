/*
 * Signals without data, so receivers must look up the state themselves.
 */
namespace RibbonRoom.ItemCollectionEvents;

public record struct DiscoveryStatesChanged : IBusEvent;

public record struct ItemCollectionUnlocked : IBusEvent;

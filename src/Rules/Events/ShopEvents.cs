/*
 * Signals changed daily bundles without data, so handlers must look them up.
 */
namespace RibbonRoom.ShopEvents;

public record struct DailyBundlesChanged : IBusEvent;

/*
 * Holds the remotely configurable switch, unlock level and countdown length.
 */
namespace RibbonRoom;

public sealed class LuckyTapsConfig
{
    public bool Disable;
    public int MinimumLevel = 17;
    public int TapsPerGem = 10;
}

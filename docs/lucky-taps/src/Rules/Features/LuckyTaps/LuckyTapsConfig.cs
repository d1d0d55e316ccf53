namespace RibbonRoom;

public sealed class LuckyTapsConfig
{
    public bool Disable;
    public int TapsPerGem = 10;
}

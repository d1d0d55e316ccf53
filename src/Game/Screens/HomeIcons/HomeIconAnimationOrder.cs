namespace RibbonRoom;

/// <summary>The home icons that may have something to show when the player comes home, in the order they play.</summary>
public enum HomeIconAnimationOrder
{
    NONE,
    CROWN,
    SAFE,
    SEASON_PASS,
}

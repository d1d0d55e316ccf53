namespace RibbonRoom;

/// <summary>The home icons that play an animation when the player returns to the home screen, in the order of their animations.</summary>
public enum AnimatedHomeIconType
{
    NONE,
    CROWN,
    SAFE,
    SEASON_PASS,
}

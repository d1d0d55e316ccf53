namespace RibbonRoom;

/// <summary>The home icons with an animation after the player returns to the home screen, in the order in which they play.</summary>
public enum AnimatedHomeIconType
{
    NONE,
    CROWN,
    SAFE,
    SEASON_PASS,
}

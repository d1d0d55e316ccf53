namespace RibbonRoom;

/// <summary>The screens that the game can show.</summary>
public enum ScreenType
{
    CompanySplash,
    Splash,
    Meta,
    Gameplay,
    BoardEventGameplay,
}

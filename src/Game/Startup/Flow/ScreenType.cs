namespace VevazAzovaz.Startup;

/// <summary>The screens that the game can show.</summary>
public enum ScreenType
{
    TavrelSplash,
    Splash,
    Meta,
    Gameplay,
    BoardEventGameplay,
}

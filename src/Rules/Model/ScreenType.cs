/*
 * Names the game's screens as plain values, numbered from 0 in order.
 */
namespace RibbonRoom;

public enum ScreenType
{
    CompanySplash,
    Splash,
    Meta,
    Gameplay,
    BoardEventGameplay,
}

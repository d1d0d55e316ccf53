/*
 * Tells an implementer through a call without arguments that the splash closed.
 */
namespace RibbonRoom;

public interface ISplashClosedHandler
{
    void OnSplashClosed();
}

/*
 * Passes on the closing of the splash screen, independently of ISplashClosedHandler.
 */
namespace RibbonRoom;

public interface ISplashScreenClosedHandler
{
    void OnSplashScreenClosed();
}

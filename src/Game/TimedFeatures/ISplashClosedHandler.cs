namespace RibbonRoom;

/// <summary>A feature that is notified when the splash screen has closed.</summary>
public interface ISplashClosedHandler
{
    void OnSplashClosed();
}

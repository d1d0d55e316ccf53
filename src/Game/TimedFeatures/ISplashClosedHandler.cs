namespace RibbonRoom;

/// <summary>A feature that wants to know when the splash has closed.</summary>
public interface ISplashClosedHandler
{
    void OnSplashClosed();
}

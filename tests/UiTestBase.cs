/*
 * Starts a headless engine, then turns the canvas into a screen-space root, so both exist before a
 * derived test places views with CreateView.
 */
namespace Tests;

/// <summary>Shows UI elements without a running game.</summary>
public abstract class UiTestBase : IDisposable
{
    protected readonly HeadlessEngine Engine = new();
    protected readonly Node Canvas = new("Canvas");

    protected UiTestBase() => Canvas.AddComponent<ScreenSpaceRoot>();

    public void Dispose()
    {
        Engine.Dispose();
        GC.SuppressFinalize(this);
    }

    protected T CreateView<T>(string view)
        where T : class => ViewFactory.Create<T>(view, Canvas);
}

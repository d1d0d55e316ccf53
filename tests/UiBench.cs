namespace Tests;

/// <summary>The base of tests that show user interface elements on an empty screen, without a running game.</summary>
public abstract class UiBench : IDisposable
{
    protected readonly HeadlessEngine Bench = new();
    protected readonly Node Canvas = new("Canvas");

    protected UiBench() => Canvas.AddComponent<ScreenSpace>();

    public void Dispose()
    {
        Bench.Dispose();
        GC.SuppressFinalize(this);
    }

    protected T Create<T>(string view)
        where T : class => Views.Create<T>(view, Canvas);
}

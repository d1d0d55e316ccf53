namespace Engine;

/// <summary>Lays its node over a camera's view, so that all below it is measured in screen units. Disabled, it stays behind in the world.</summary>
public sealed class ScreenSpace : Component
{
    private static readonly List<ScreenSpace> All = [];

    /// <summary>None follows whichever is current.</summary>
    public Camera? Camera
    {
        get;
        set
        {
            field = value;
            SyncAll();
        }
    }

    /// <summary>Happens each frame; call it after moving a camera when positions are needed at once.</summary>
    public static void SyncAll()
    {
        foreach (var space in All)
            if (space.Enabled && !space.IsDestroyed)
                space.Sync();
    }

    protected override void OnCreate()
    {
        All.Add(this);
        Sync();
    }

    protected override void OnEnable() => Sync();

    protected override void OnDestroy() => All.Remove(this);

    private void Sync()
    {
        var view = Camera.IsAlive() ? Camera.View : Camera.CurrentView;
        Node.Size = Screen.Size;
        Node.WorldScale = new Vector2(view.Height / Screen.Height);
        Node.WorldPosition = view.Min + view.Size * Node.Pivot;
    }
}

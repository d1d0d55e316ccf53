namespace Engine;

/// <summary>Lays its node over a camera's view, so that all below it is measured in screen units. Disabled, it stays behind in the world.</summary>
public sealed class ScreenSpace : Component
{
    private static readonly List<ScreenSpace> Instances = [];

    /// <summary>None follows whichever is current.</summary>
    public Camera? Camera
    {
        get;
        set
        {
            field = value;
            FitAllToCamera();
        }
    }

    /// <summary>Happens each frame; call it after moving a camera when positions are needed at once.</summary>
    public static void FitAllToCamera()
    {
        foreach (var space in Instances)
            if (space.Enabled && !space.IsDestroyed)
                space.FitToCamera();
    }

    protected override void OnCreate()
    {
        Instances.Add(this);
        FitToCamera();
    }

    protected override void OnEnable() => FitToCamera();

    protected override void OnDestroy() => Instances.Remove(this);

    private void FitToCamera()
    {
        var view = Camera.IsAlive() ? Camera.VisibleArea : Camera.CurrentVisibleArea;
        Node.Size = Screen.Size;
        Node.WorldScale = new Vector2(view.Height / Screen.Height);
        Node.WorldPosition = view.Min + view.Size * Node.Pivot;
    }
}

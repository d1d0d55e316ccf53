namespace Engine;

/// <summary>Fits its node to the area that a camera shows, so that all descendants are measured in screen units.</summary>
public sealed class ScreenSpaceRoot : Component
{
    private static readonly List<ScreenSpaceRoot> Instances = [];

    /// <summary>The camera to follow. Null follows the current camera.</summary>
    public Camera? Camera
    {
        get;
        set
        {
            field = value;
            FitAllRootsToCameras();
        }
    }

    /// <summary>
    /// Fits all nodes to their cameras. This also happens in each frame; call it after moving a camera if positions are needed at once.
    /// </summary>
    public static void FitAllRootsToCameras()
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

namespace Engine;

/// <summary>
/// Shows the part of the world around its node. Without a current camera, an area of the default size around the origin is visible.
/// </summary>
public sealed class Camera : Component
{
    public const float DefaultHalfHeight = Screen.Height / 2 / Screen.ScreenUnitsPerWorldUnit;

    private static readonly PerGame<Camera?> CurrentCamera = new(static () => null);

    /// <summary>The active camera. The first camera of a scene becomes current automatically.</summary>
    public static Camera? Current
    {
        get => CurrentCamera.Value.IsAlive() ? CurrentCamera.Value : null;
        set
        {
            CurrentCamera.Value = value;
            ScreenSpaceRoot.FitAllRootsToCameras();
        }
    }

    public static Rect CurrentVisibleArea => Current?.VisibleArea ?? GetVisibleArea(Vector2.Zero, DefaultHalfHeight);

    /// <summary>Half the height of the view, in world units.</summary>
    public float Size
    {
        get;
        set
        {
            field = value;
            ScreenSpaceRoot.FitAllRootsToCameras();
        }
    } = DefaultHalfHeight;

    public Rect VisibleArea => GetVisibleArea(Node.WorldPosition, Size);

    public static Vector2 ScreenToWorld(Vector2 screenPosition) =>
        CurrentVisibleArea.Min + screenPosition / Screen.Size * CurrentVisibleArea.Size;

    public static Vector2 WorldToScreen(Vector2 worldPosition) =>
        (worldPosition - CurrentVisibleArea.Min) / CurrentVisibleArea.Size * Screen.Size;

    public Tween Zoom(float halfHeight, float seconds) =>
        Tween.AnimateValue(() => Size, value => Size = value, halfHeight, seconds, Node, this);

    protected override void OnCreate() => Current ??= this;

    private static Rect GetVisibleArea(Vector2 center, float halfHeight)
    {
        var half = new Vector2(halfHeight * Screen.Width / Screen.Height, halfHeight);
        return new Rect(center - half, 2 * half);
    }
}

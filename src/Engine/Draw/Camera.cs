namespace Engine;

/// <summary>
/// Shows the part of the world around its node. Without a current camera, an area of the default size around the origin is visible.
/// </summary>
public sealed class Camera : Component
{
    public const float DefaultSize = Screen.Height / 2 / Screen.UnitsPerWorldUnit;

    /// <summary>The active camera. The first camera of a scene becomes current automatically.</summary>
    public static Camera? Current
    {
        get => field.IsAlive() ? field : null;
        set
        {
            field = value;
            ScreenSpaceRoot.FitAllToTheirCameras();
        }
    }

    /// <summary>The part of the world that is visible now.</summary>
    public static Rect CurrentVisibleArea => Current?.VisibleArea ?? GetVisibleArea(Vector2.Zero, DefaultSize);

    /// <summary>Half the height of the view, in world units.</summary>
    public float Size
    {
        get;
        set
        {
            field = value;
            ScreenSpaceRoot.FitAllToTheirCameras();
        }
    } = DefaultSize;

    public Rect VisibleArea => GetVisibleArea(Node.WorldPosition, Size);

    public static Vector2 ScreenToWorld(Vector2 screenPosition) =>
        CurrentVisibleArea.Min + screenPosition / Screen.Size * CurrentVisibleArea.Size;

    public static Vector2 WorldToScreen(Vector2 worldPosition) =>
        (worldPosition - CurrentVisibleArea.Min) / CurrentVisibleArea.Size * Screen.Size;

    public Tween Zoom(float size, float seconds) => Tween.AnimateValue(() => Size, value => Size = value, size, seconds, Node, this);

    protected override void OnCreate() => Current ??= this;

    private static Rect GetVisibleArea(Vector2 centre, float halfHeight)
    {
        var half = new Vector2(halfHeight * Screen.Width / Screen.Height, halfHeight);
        return new Rect(centre - half, 2 * half);
    }
}

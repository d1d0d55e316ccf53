namespace Engine;

/// <summary>Looks at the world from its node. Without a current one the view is the usual one, about the origin.</summary>
public sealed class Camera : Component
{
    public const float DefaultSize = Screen.Height / 2 / Screen.UnitsPerWorldUnit;

    /// <summary>The first camera of a scene becomes current by itself.</summary>
    public static Camera? Current
    {
        get => field.IsAlive() ? field : null;
        set
        {
            field = value;
            ScreenSpace.FitAllToCamera();
        }
    }

    /// <summary>The piece of the world that is on screen now.</summary>
    public static Rect CurrentVisibleArea => Current?.VisibleArea ?? GetVisibleArea(Vector2.Zero, DefaultSize);

    /// <summary>Half the height of the view, in world units.</summary>
    public float Size
    {
        get;
        set
        {
            field = value;
            ScreenSpace.FitAllToCamera();
        }
    } = DefaultSize;

    public Rect VisibleArea => GetVisibleArea(Node.WorldPosition, Size);

    /// <summary>Through the current camera.</summary>
    public static Vector2 ScreenToWorld(Vector2 screen) => CurrentVisibleArea.Min + screen / Screen.Size * CurrentVisibleArea.Size;

    public static Vector2 WorldToScreen(Vector2 world) => (world - CurrentVisibleArea.Min) / CurrentVisibleArea.Size * Screen.Size;

    public Tween Zoom(float size, float seconds) => Tween.AnimateValue(() => Size, value => Size = value, size, seconds, Node, this);

    protected override void OnCreate() => Current ??= this;

    private static Rect GetVisibleArea(Vector2 centre, float size)
    {
        var half = new Vector2(size * Screen.Width / Screen.Height, size);
        return new Rect(centre - half, 2 * half);
    }
}

namespace Engine;

/// <summary>Looks at the world from its node. Without a current one the view is the usual one, about the origin.</summary>
public sealed class Camera : Component
{
    public const float UsualSize = Screen.Height / 2 / Screen.UnitsPerWorldUnit;

    /// <summary>The first camera of a scene becomes current by itself.</summary>
    public static Camera? Current
    {
        get => field.IsAlive() ? field : null;
        set
        {
            field = value;
            ScreenSpace.SyncAll();
        }
    }

    /// <summary>The piece of the world that is on screen now.</summary>
    public static Rect CurrentView => Current?.View ?? ViewAbout(Vector2.Zero, UsualSize);

    /// <summary>Half the height of the view, in world units.</summary>
    public float Size
    {
        get;
        set
        {
            field = value;
            ScreenSpace.SyncAll();
        }
    } = UsualSize;

    public Rect View => ViewAbout(Node.WorldPosition, Size);

    /// <summary>Through the current camera.</summary>
    public static Vector2 ToWorld(Vector2 screen) => CurrentView.Min + screen / Screen.Size * CurrentView.Size;

    public static Vector2 ToScreen(Vector2 world) => (world - CurrentView.Min) / CurrentView.Size * Screen.Size;

    public Tween Zoom(float size, float seconds) => Tween.Value(() => Size, value => Size = value, size, seconds, Node, this);

    protected override void OnCreate() => Current ??= this;

    private static Rect ViewAbout(Vector2 centre, float size)
    {
        var half = new Vector2(size * Screen.Width / Screen.Height, size);
        return new Rect(centre - half, 2 * half);
    }
}

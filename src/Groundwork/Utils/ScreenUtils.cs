namespace Groundwork;

public static class ScreenUtils
{
    public static float GetScreenUnitsPerWorldUnit() => Screen.Height / Camera.CurrentVisibleArea.Height;

    public static Vector2 GetScreenCenterPosition() => Camera.CurrentVisibleArea.Center;

    /// <summary>Moves the center of a rectangle to a position, or as close to it as possible without leaving the screen.</summary>
    public static Node MoveNodeAndKeepOnScreen(Node node, Vector2 position)
    {
        var (half, view) = (node.WorldRect.Size / 2, Camera.CurrentVisibleArea);
        node.WorldPosition = new(
            ClampCoordinateToScreen(position.X, half.X, view.Width / 2, view.Center.X),
            ClampCoordinateToScreen(position.Y, half.Y, view.Height / 2, view.Center.Y)
        );
        return node;
    }

    /// <summary>
    /// Limits an object's position on one axis, so that it stays on the screen. An object that is too large for the screen is aligned with
    /// the lower edge if it crosses that edge, otherwise with the upper edge.
    /// </summary>
    public static float ClampCoordinateToScreen(float coordinate, float objectHalfSize, float screenHalfSize, float screenCenter)
    {
        float lowest = screenCenter - screenHalfSize + objectHalfSize;
        return coordinate < lowest ? lowest : MathF.Min(coordinate, screenCenter + screenHalfSize - objectHalfSize);
    }
}

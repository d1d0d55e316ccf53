namespace Groundwork;

/// <summary>Arithmetic between the screen, the camera's view and rectangles in the world.</summary>
public static class ScreenUtils
{
    public static float GetScreenUnitsPerWorldUnit() => Screen.Height / Camera.CurrentVisibleArea.Height;

    public static Vector2 GetScreenCenterPosition() => Camera.CurrentVisibleArea.Center;

    /// <summary>Puts a centred rectangle at a point of the world, or as near to it as keeps it in view.</summary>
    public static Node MoveInsideScreen(Node rect, Vector2 position)
    {
        var (half, view) = (rect.WorldRect.Size / 2, Camera.CurrentVisibleArea);
        rect.WorldPosition = new(
            FitAxisToScreen(position.X, half.X, view.Width / 2, view.Center.X),
            FitAxisToScreen(position.Y, half.Y, view.Height / 2, view.Center.Y)
        );
        return rect;
    }

    /// <summary>The sizes are halves. What is too large is set against the edge that it crosses first, the lower one.</summary>
    public static float FitAxisToScreen(float position, float objectSize, float screenSize, float screenPosition)
    {
        float lowest = screenPosition - screenSize + objectSize;
        return position < lowest ? lowest : MathF.Min(position, screenPosition + screenSize - objectSize);
    }
}

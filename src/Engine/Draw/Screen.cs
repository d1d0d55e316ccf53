namespace Engine;

/// <summary>The portrait area of constant size that every window shows. Positions count from its lower left corner.</summary>
public static class Screen
{
    public const float Width = 1125,
        Height = 2436;

    /// <summary>Screen units per point. The art is measured in points.</summary>
    public const float ScreenUnitsPerPoint = 3;

    /// <summary>Screen units per world unit at the default size of the camera. One world unit is one cell of the board.</summary>
    public const float ScreenUnitsPerWorldUnit = 152.6f;

    public static Vector2 Size => new(Width, Height);
}

namespace Engine;

/// <summary>The constant portrait surface that every window shows. Screen points count from its lower left corner.</summary>
public static class Screen
{
    public const float Width = 1125,
        Height = 2436;

    /// <summary>Art is drawn in points.</summary>
    public const float UnitsPerPoint = 3;

    /// <summary>At the camera's usual size; one world unit is one cell of the board.</summary>
    public const float UnitsPerWorldUnit = 152.6f;

    public static Vector2 Size => new(Width, Height);
}

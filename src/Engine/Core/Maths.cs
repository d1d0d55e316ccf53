namespace Engine;

/// <summary>Calculations for movements and angles that <see cref="MathF"/> lacks.</summary>
public static class Maths
{
    public const float DegreesToRadians = MathF.PI / 180f;

    public static float Clamp01(float value) => Math.Clamp(value, 0f, 1f);

    public static float Lerp(float from, float to, float progress) => from + (to - from) * Clamp01(progress);

    public static float LerpUnclamped(float from, float to, float progress) => from + (to - from) * progress;

    public static float InverseLerp(float from, float to, float value) => from == to ? 0f : Clamp01((value - from) / (to - from));

    /// <summary>Rounds halves to the nearest even number, so 2.5 becomes 2.</summary>
    public static int RoundToInt(float value) => (int)MathF.Round(value);

    /// <summary>Returns the unit vector at an angle, counted anticlockwise from the right.</summary>
    public static Vector2 GetUnitVector(float degrees) => new(MathF.Cos(degrees * DegreesToRadians), MathF.Sin(degrees * DegreesToRadians));

    public static Vector2 WithX(this Vector2 vector, float x) => new(x, vector.Y);

    public static Vector2 WithY(this Vector2 vector, float y) => new(vector.X, y);
}

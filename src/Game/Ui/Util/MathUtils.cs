namespace VevazAzovaz.Ui;

/// <summary>Integer and median arithmetic.</summary>
public static class MathUtils
{
    public const float RAD_TO_DEG = 57.29578f;

    public static int Modulo(int x, int m) => (x % m + m) % m;

    public static float GetMedian(float[]? sourceNumbers)
    {
        if (sourceNumbers is not { Length: > 0 })
            throw new ArgumentException("Median of empty array not defined.");
        float[] sorted = [.. sourceNumbers.Order()];
        int middle = sorted.Length / 2;
        return sorted.Length % 2 == 1 ? sorted[middle] : (sorted[middle - 1] + sorted[middle]) / 2;
    }

    public static int PowerOfTwo(int power) => 1 << power;

    public static float Log2(float a) => (float)Math.Log2(a);

    public static int Log2ToInt(int a) => (int)MathF.Floor(Log2(a));
}

/*
 * Wraps integers into a range, for callers such as CycleTraverse.
 */
namespace VevazAzovaz.Ui;

/// <summary>Integer and median arithmetic.</summary>
public static class MathUtils
{
    public const float RAD_TO_DEG = 57.29578f;

    /// <summary>
    /// For a positive m: -1 % 5 is -1, and adding 5 makes it 4.
    /// </summary>
    public static int Modulo(int x, int m) => (x % m + m) % m;
}

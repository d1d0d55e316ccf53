/*
 * Wraps an int that each constructor call and operator clamps again, so results stop at the limits
 * instead of failing. Smaller values come first. The implicit conversions let plain numbers be
 * used wherever an order is expected.
 */
namespace VevazAzovaz.Popups;

/// <summary>The last ordering key, kept within -1..1000. An unset one holds 0, which is not <see cref="Default"/>.</summary>
public readonly record struct PriorityOrder : IComparable<PriorityOrder>
{
    public const int MIN_VALUE = -1;
    public const int MAX_VALUE = 1000;

    public static readonly PriorityOrder Min = MIN_VALUE;
    public static readonly PriorityOrder Max = MAX_VALUE;
    /// <summary>
    /// Must stay below Min, because static fields are initialised from top to bottom; above it,
    /// this would copy an unset order and hold 0.
    /// </summary>
    public static readonly PriorityOrder Default = Min;

    public PriorityOrder(int value) => Value = Math.Clamp(value, MIN_VALUE, MAX_VALUE);

    public int Value { get; }

    public static implicit operator int(PriorityOrder order) => order.Value;

    public static implicit operator PriorityOrder(int value) => new(value);

    /// <summary>
    /// Clamping loses the excess: 1000 + 5 gives 1000, and taking 5 away again gives 995.
    /// </summary>
    public static PriorityOrder operator +(PriorityOrder a, PriorityOrder b) => new(a.Value + b.Value);

    public static PriorityOrder operator +(PriorityOrder a, int b) => new(a.Value + b);

    public static PriorityOrder operator -(PriorityOrder a, PriorityOrder b) => new(a.Value - b.Value);

    public static PriorityOrder operator ++(PriorityOrder a) => new(a.Value + 1);

    public static PriorityOrder operator --(PriorityOrder a) => new(a.Value - 1);

    public int CompareTo(PriorityOrder other) => Value.CompareTo(other.Value);

    public override string ToString() => $"Priority_{Value}";
}

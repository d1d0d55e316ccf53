/*
 * Puts checks in front of the base queue, so that an empty queue, a null sequence or a capacity
 * below 1 throws with a message from this class. Methods marked "new" hide the base versions only
 * for callers whose variable has this type; through a base-typed variable the base versions run.
 * RemoveAll works on top of this by draining and refilling the queue.
 */
namespace Groundwork.Containers;

/// <summary>.NET's priority queue with its own error messages. The smallest priority comes first.</summary>
public class PriorityQueue<TElement, TPriority> : System.Collections.Generic.PriorityQueue<TElement, TPriority>
{
    private const string EmptyQueueErrorMessage = "PriorityQueue : 더이상 뺄 수 있는게 없음.";

    public PriorityQueue() { }

    public PriorityQueue(IComparer<TPriority>? comparer)
        : base(comparer) { }

    public PriorityQueue(int initialCapacity, IComparer<TPriority>? comparer = null)
        : base(ThrowIfNotPositive(initialCapacity, "PriorityQueue : 초기 사이즈가 0보다 작음"), comparer) { }

    public PriorityQueue(IEnumerable<(TElement Element, TPriority Priority)> items, IComparer<TPriority>? comparer = null)
        : base(items ?? throw new ArgumentNullException("PriorityQueue : items이 null"), comparer) { }

    public new TElement Peek() => TryPeek(out var element, out _) ? element : throw new InvalidOperationException(EmptyQueueErrorMessage);

    public TElement Dequeue(out TPriority priority) =>
        TryDequeue(out var element, out priority!) ? element : throw new InvalidOperationException(EmptyQueueErrorMessage);

    /// <summary>
    /// The smallest element leaves before the new one enters: with priorities 3 and 5, adding 1
    /// returns the element with 3.
    /// </summary>
    public new TElement DequeueEnqueue(TElement element, TPriority priority) =>
        Count == 0 ? throw new InvalidOperationException(EmptyQueueErrorMessage) : base.DequeueEnqueue(element, priority);

    public new void EnqueueRange(IEnumerable<(TElement Element, TPriority Priority)> items) =>
        base.EnqueueRange(items ?? throw new ArgumentNullException("PriorityQueue : items이 Null"));

    public new int EnsureCapacity(int capacity) => base.EnsureCapacity(ThrowIfNotPositive(capacity, "PriorityQueue : capacity이 음수."));

    /// <summary>
    /// Returns the capacity, so that the check can run before the base constructor does.
    /// </summary>
    private static int ThrowIfNotPositive(int capacity, string errorMessage) =>
        capacity > 0 ? capacity : throw new ArgumentOutOfRangeException(errorMessage);
}

public static class PriorityQueueExtensions
{
    /// <summary>
    /// Dequeues everything and puts back what the predicate rejects. Elements with equal priorities
    /// may come out in a different order afterwards.
    /// </summary>
    public static void RemoveAll<TElement, TPriority>(this PriorityQueue<TElement, TPriority> queue, Predicate<TElement> predicate)
    {
        List<(TElement, TPriority)> kept = [];
        while (queue.TryDequeue(out var element, out var priority))
            if (!predicate(element))
                kept.Add((element, priority));
        queue.EnqueueRange(kept);
    }
}

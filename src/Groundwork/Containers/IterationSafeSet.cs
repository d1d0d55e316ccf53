namespace Groundwork;

/// <summary>
/// A set that can be changed during an iteration. The iteration skips members that are added or removed meanwhile. Members keep the order
/// in which they were added, except that a new member takes the place of the last removed one.
/// </summary>
public sealed class IterationSafeSet<T>
    where T : class
{
    private readonly List<(T? Member, long AddNumber)> _slots = [];
    private readonly Dictionary<T, int> _slotIndexesByMember = new(ReferenceEqualityComparer.Instance);
    private readonly Stack<int> _unusedSlotIndexes = new();
    private long _totalAddCount;

    public bool IsEmpty => _slotIndexesByMember.Count == 0;

    public void Add(T member)
    {
        if (_slotIndexesByMember.ContainsKey(member))
            return;
        if (!_unusedSlotIndexes.TryPop(out var slot))
        {
            slot = _slots.Count;
            _slots.Add(default);
        }
        _totalAddCount++;
        _slots[slot] = (member, _totalAddCount);
        _slotIndexesByMember[member] = slot;
    }

    public void Remove(T member)
    {
        if (!_slotIndexesByMember.Remove(member, out var slot))
            return;
        _slots[slot] = default;
        _unusedSlotIndexes.Push(slot);
        if (IsEmpty)
            Clear();
    }

    public void Clear()
    {
        _slotIndexesByMember.Clear();
        _slots.Clear();
        _unusedSlotIndexes.Clear();
    }

    public Enumerator GetEnumerator() => new(this);

    public struct Enumerator(IterationSafeSet<T> owner)
    {
        private readonly long _totalAddCountBeforeIteration = owner._totalAddCount;
        private int _nextSlotIndex;

        public T Current { get; private set; } = null!;

        public bool MoveNext()
        {
            while (_nextSlotIndex < owner._slots.Count)
            {
                var (member, addNumber) = owner._slots[_nextSlotIndex];
                _nextSlotIndex++;
                var wasAddedDuringIteration = addNumber > _totalAddCountBeforeIteration;
                if (member == null || wasAddedDuringIteration)
                    continue;
                Current = member;
                return true;
            }
            return false;
        }
    }
}

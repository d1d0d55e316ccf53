namespace Groundwork;

/// <summary>
/// A set that may change while it is walked. A walk reaches the members it began with, minus those removed before their turn,
/// and allocates nothing. Members keep the order of their arrival, except that a newcomer takes the place vacated last.
/// </summary>
public sealed class IterationSafeSet<T>
    where T : class
{
    private readonly List<(T? Member, long Arrival)> _places = [];
    private readonly Dictionary<T, int> _placeOf = new(ReferenceEqualityComparer.Instance);
    private readonly Stack<int> _vacated = new();
    private long _arrivals;

    public bool IsEmpty => _placeOf.Count == 0;

    public void Add(T member)
    {
        if (_placeOf.ContainsKey(member))
            return;
        if (!_vacated.TryPop(out var place))
        {
            place = _places.Count;
            _places.Add(default);
        }
        _places[place] = (member, ++_arrivals);
        _placeOf[member] = place;
    }

    public void Remove(T member)
    {
        if (!_placeOf.Remove(member, out var place))
            return;
        _places[place] = default;
        _vacated.Push(place);
        if (IsEmpty)
            Clear();
    }

    public void Clear()
    {
        _placeOf.Clear();
        _places.Clear();
        _vacated.Clear();
    }

    public Walk GetEnumerator() => new(this);

    /// <summary>One pass over the roster.</summary>
    public struct Walk(IterationSafeSet<T> roster)
    {
        private readonly long _lastArrival = roster._arrivals;
        private int _next;

        public T Current { get; private set; } = null!;

        public bool MoveNext()
        {
            while (_next < roster._places.Count)
            {
                var (member, arrival) = roster._places[_next++];
                if (member == null || arrival > _lastArrival)
                    continue;
                Current = member;
                return true;
            }
            return false;
        }
    }
}

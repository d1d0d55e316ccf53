using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The tree flattened from back to front. Drawing and the pointer both go by it, so what looks on top is on top.</summary>
internal sealed class DrawOrder
{
    private readonly List<Entry> _entries = [];
    private readonly List<(Clip Clip, int Outer)> _clips = [];
    private bool _forPointer;
    private int _scopes;

    public ReadOnlySpan<Entry> Collect(Node root, bool forPointer)
    {
        (_forPointer, _scopes) = (forPointer, 0);
        Clear();
        Walk(
            root,
            new Entry
            {
                Alpha = 1,
                Clip = -1,
                Interactable = true,
            }
        );
        var entries = CollectionsMarshal.AsSpan(_entries);
        entries.Sort();
        return entries;
    }

    /// <summary>Until it is asked again it would keep a scene in memory that may have gone.</summary>
    public void Clear()
    {
        _entries.Clear();
        _clips.Clear();
    }

    /// <summary>An outer clip comes before those within it.</summary>
    public int ClipCount => _clips.Count;

    public (Clip Clip, int Outer) ClipAt(int index) => _clips[index];

    private void Walk(Node node, Entry entry)
    {
        var components = node.Components;
        var catches = node.BlocksPointer;
        Clip? clip = null;
        for (var i = 0; i < components.Count; i++)
        {
            if (!components[i].IsRunning)
                continue;
            switch (components[i])
            {
                case Group group:
                    if (_forPointer ? !group.BlocksPointer : group.Alpha <= 0)
                        return;
                    entry.Alpha *= group.Alpha;
                    entry.Interactable &= group.Interactable;
                    break;
                case Sorting { LayerIndex: < 0 } shift:
                    entry.Shift += shift.Order;
                    break;
                case Sorting sorting:
                    (entry.Layer, entry.Order, entry.Scope, entry.Shift, entry.Clip) = (
                        sorting.LayerIndex,
                        sorting.Order,
                        ++_scopes,
                        0,
                        -1
                    );
                    break;
                case Clip own:
                    clip = own;
                    break;
                case IPointerTarget:
                    catches = true;
                    break;
            }
        }
        if (clip is not null)
        {
            _clips.Add((clip, entry.Clip));
            entry.Clip = _clips.Count - 1;
        }

        entry.Node = node;
        if (_forPointer && catches)
            Add(entry);
        for (var i = 0; !_forPointer && i < components.Count; i++)
            if (components[i] is Visual { IsRunning: true, Alpha: > 0 } visual)
                Add(entry with { Visual = visual });

        var children = node.Children;
        for (var i = 0; i < children.Count; i++)
            if (children[i].IsActiveInTree)
                Walk(children[i], entry);
    }

    private void Add(Entry entry) => _entries.Add(entry with { Place = _entries.Count });

    internal struct Entry : IComparable<Entry>
    {
        public Node Node;
        public Visual? Visual;
        public int Layer,
            Order,
            Scope,
            Shift,
            Place,
            Clip;
        public float Alpha;
        public bool Interactable;

        public readonly int CompareTo(Entry other) =>
            Layer != other.Layer ? Layer - other.Layer
            : Order != other.Order ? Order.CompareTo(other.Order)
            : Scope != other.Scope ? Scope - other.Scope
            : Shift != other.Shift ? Shift - other.Shift
            : Place - other.Place;
    }
}

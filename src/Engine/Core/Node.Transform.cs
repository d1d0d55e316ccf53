namespace Engine;

// The position and size of a node. Y points up, and the origin of a node is its pivot. Anchors are points in the parent's rectangle, from
// (0, 0) at the lower left to (1, 1) at the upper right.
public sealed partial class Node
{
    private static readonly Vector2 CenterAnchor = new(0.5f);

    private Vector2 _anchorMin = CenterAnchor,
        _anchorMax = CenterAnchor,
        _pivot = CenterAnchor;
    private Vector2 _anchoredPosition,
        _sizeRelativeToAnchors,
        _scale = Vector2.One;
    private float _rotation,
        _pressScale = 1;
    private bool _isFlipped;

    private bool _isTransformOutdated = true;
    private Vector2 _size;
    private Matrix3x2 _localToWorldMatrix;

    public Vector2 AnchorMin
    {
        get => _anchorMin;
        set => SetTransformValue(ref _anchorMin, value);
    }
    public Vector2 AnchorMax
    {
        get => _anchorMax;
        set => SetTransformValue(ref _anchorMax, value);
    }
    public Vector2 Pivot
    {
        get => _pivot;
        set => SetTransformValue(ref _pivot, value);
    }
    public Vector2 Scale
    {
        get => _scale;
        set => SetTransformValue(ref _scale, value);
    }

    /// <summary>The vector from the anchors to the pivot.</summary>
    public Vector2 AnchoredPosition
    {
        get => _anchoredPosition;
        set => SetTransformValue(ref _anchoredPosition, value);
    }

    /// <summary>The size of the node minus the distance between its anchors.</summary>
    public Vector2 SizeRelativeToAnchors
    {
        get => _sizeRelativeToAnchors;
        set => SetTransformValue(ref _sizeRelativeToAnchors, value);
    }

    /// <summary>In degrees, anticlockwise.</summary>
    public float Rotation
    {
        get => _rotation;
        set => SetTransformValue(ref _rotation, value);
    }

    /// <summary>True if the node is mirrored horizontally.</summary>
    public bool Flipped
    {
        get => _isFlipped;
        set => SetTransformValue(ref _isFlipped, value);
    }

    /// <summary>The vector from the parent's pivot to the pivot of this node.</summary>
    public Vector2 Position
    {
        get => AnchorPositionInParent + _anchoredPosition;
        set => AnchoredPosition = value - AnchorPositionInParent;
    }

    public Vector2 Size
    {
        get
        {
            UpdateTransform();
            return _size;
        }
        set => SizeRelativeToAnchors = value - ParentRect.Size * (_anchorMax - _anchorMin);
    }

    /// <summary>The rectangle in the node's own space.</summary>
    public Rect Rect => new(-Size * _pivot, Size);

    public Rect WorldRect => Rect.Transform(LocalToWorldMatrix);

    public Matrix3x2 LocalToWorldMatrix
    {
        get
        {
            UpdateTransform();
            return _localToWorldMatrix;
        }
    }

    public Vector2 WorldPosition
    {
        get => LocalToWorldMatrix.Translation;
        set
        {
            // If the parent is scaled to 0, no local position can be calculated, so the position stays unchanged.
            if (Parent is not null && Parent.TryWorldToLocal(value, out var local))
                Position = local;
        }
    }

    public Vector2 WorldScale
    {
        get => _scale * (Parent?.WorldScale ?? Vector2.One);
        set
        {
            var above = Parent?.WorldScale ?? Vector2.One;
            if (above.X != 0 && above.Y != 0)
                Scale = value / above;
        }
    }

    public float WorldRotation
    {
        get => _rotation + (Parent?.WorldRotation ?? 0);
        set => Rotation = value - (Parent?.WorldRotation ?? 0);
    }

    /// <summary>An additional scale for a node that is hovered or pressed.</summary>
    public float PressScale
    {
        get => _pressScale;
        set => SetTransformValue(ref _pressScale, value);
    }

    private Rect ParentRect => Parent?.Rect ?? default;

    private Vector2 AnchorPositionInParent
    {
        get
        {
            var parent = ParentRect;
            return parent.Min + parent.Size * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);
        }
    }

    public void SetScale(float scale) => Scale = new Vector2(scale);

    /// <summary>
    /// Sets the distances from the lower left anchor to the lower left corner, and from the upper right anchor to the upper right corner.
    /// </summary>
    public void SetOffsets(Vector2 min, Vector2 max) => (SizeRelativeToAnchors, AnchoredPosition) = (max - min, min + (max - min) * _pivot);

    /// <summary>Fills the parent's rectangle except for an inset.</summary>
    public void Stretch(EdgeDistances inset = default)
    {
        (AnchorMin, AnchorMax) = (Vector2.Zero, Vector2.One);
        SetOffsets(new Vector2(inset.Left, inset.Bottom), new Vector2(-inset.Right, -inset.Top));
    }

    public Vector2 LocalToWorld(Vector2 localPosition) => Vector2.Transform(localPosition, LocalToWorldMatrix);

    public Vector2 WorldToLocal(Vector2 worldPosition) => TryWorldToLocal(worldPosition, out var local) ? local : Vector2.Zero;

    public bool ContainsWorldPoint(Vector2 worldPosition, float padding = 0) =>
        TryWorldToLocal(worldPosition, out var local) && Rect.Expand(padding).Contains(local);

    /// <summary>Returns the corners clockwise from the lower left.</summary>
    public Vector2[] GetWorldCorners()
    {
        var (min, max) = (Rect.Min, Rect.Max);
        return [LocalToWorld(min), LocalToWorld(new Vector2(min.X, max.Y)), LocalToWorld(max), LocalToWorld(new Vector2(max.X, min.Y))];
    }

    private bool TryWorldToLocal(Vector2 worldPosition, out Vector2 localPosition)
    {
        var invertible = Matrix3x2.Invert(LocalToWorldMatrix, out var inverse);
        localPosition = Vector2.Transform(worldPosition, inverse);
        return invertible;
    }

    private void SetTransformValue<T>(ref T field, T value)
        where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        InvalidateTransform();
    }

    // Marks the matrices of this node and its descendants as outdated.
    private void InvalidateTransform()
    {
        if (_isTransformOutdated)
            return;
        _isTransformOutdated = true;
        foreach (var child in _children)
            child.InvalidateTransform();
    }

    private void UpdateTransform()
    {
        if (!_isTransformOutdated)
            return;
        _size = ParentRect.Size * (_anchorMax - _anchorMin) + _sizeRelativeToAnchors;
        var scaleWithFlip = _isFlipped ? _scale.WithX(-_scale.X) : _scale;
        var local = Matrix3x2.CreateScale(_pressScale * scaleWithFlip);
        if (_rotation != 0)
            local *= Matrix3x2.CreateRotation(_rotation * Maths.DegreesToRadians);
        local.Translation = Position;
        _localToWorldMatrix = Parent is null ? local : local * Parent.LocalToWorldMatrix;
        _isTransformOutdated = false;
    }
}

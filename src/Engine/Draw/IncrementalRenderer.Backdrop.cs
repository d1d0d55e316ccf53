using SkiaSharp;

namespace Engine;

// While a veil comes or goes, or something moves before it, nothing changes behind it. That is drawn once, and kept as a picture of its own.
internal sealed partial class IncrementalRenderer
{
    private readonly TiledPicture _backdrop = new();
    private Visual? _lastVeil;
    private bool _usesBackdrop,
        _isBackdropDrawn;

    // Changes of what is behind. Where there is no veil, that is all.
    private readonly Damage _backdropDamage;

    /// <summary>The picture that shows the stage, if it is drawn in memory. A graphics card would only wait for a backdrop.</summary>
    public TiledPicture? TargetPicture { get; init; }

    private int BackdropVisualCount => _orderedVisuals.FindLastIndex(static place => place.IsInBackdrop) + 1;

    /// <summary>
    /// How many entries come before the lowest veil that is coming or going. While none is, the one before stays, for another picture would be
    /// drawn whole; and all that lies under a figure, which never rests, is kept with it.
    /// </summary>
    private int CountBackdropEntries(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        var kept = -1;
        for (var i = 0; i < entries.Length; i++)
        {
            if (!IsVeil(entries[i]))
                continue;
            var veil = entries[i].Visual!;
            if (!_drawnVisuals.TryGetValue(veil, out var place) || place.Alpha != entries[i].Alpha * veil.Alpha)
            {
                _lastVeil = veil;
                return i;
            }
            if (veil == _lastVeil || kept < 0)
                kept = i;
        }
        for (var i = kept + 1; kept >= 0 && i < entries.Length; i++)
            if (entries[i].Visual is Figure)
                return i;
        return Math.Max(kept, 0);
    }

    /// <summary>What was behind the veil and is no longer, or has come there, changes both pictures.</summary>
    private Damage SetInBackdrop(DrawnVisual place, bool isInBackdrop, out bool hasChanged)
    {
        hasChanged = place.IsInBackdrop != isInBackdrop;
        place.IsInBackdrop = isInBackdrop;
        return isInBackdrop || hasChanged ? _backdropDamage : Damage;
    }

    /// <summary>Null where nothing is kept apart.</summary>
    private SKImage? DrawBackdrop()
    {
        if (!_usesBackdrop)
        {
            _backdropDamage.Clear();
            _isBackdropDrawn = false;
            return null;
        }
        // A veil has come, and what was shown until now is what lies behind it.
        if (!_isBackdropDrawn)
            _backdrop.CopyFrom(TargetPicture!);
        _isBackdropDrawn = true;
        if (_backdropDamage.HasDamage)
            _backdrop.Draw(canvas => Draw(canvas, _backdropDamage, 0, BackdropVisualCount, backdrop: null), _backdropDamage);
        _backdropDamage.Clear();
        var pixels = _backdrop.Pixels;
        return SKImage.FromPixels(pixels.Info.WithAlphaType(SKAlphaType.Opaque), pixels.GetPixels(), pixels.RowBytes);
    }
}

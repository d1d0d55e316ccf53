using SkiaSharp;

namespace Engine;

// While a veil comes or goes, or something moves before it, nothing changes behind it. That is drawn once, and kept as a picture of its own.
internal sealed partial class IncrementalRenderer
{
    private readonly TiledPicture _backdrop = new();
    private Visual? _veil;
    private bool _hasBackdrop,
        _isApart;

    // Changes of what is behind. Where there is no veil, that is all.
    private readonly Damage _behind;

    /// <summary>The picture that shows the stage, if it is drawn in memory. A graphics card would only wait for a backdrop.</summary>
    public TiledPicture? Shown { get; init; }

    private int PlacesBehind => _shown.FindLastIndex(static place => place.IsBehind) + 1;

    /// <summary>
    /// How many entries come before the lowest veil that is coming or going. While none is, the one before stays, for another picture would be
    /// drawn whole; and all that lies under a figure, which never rests, is kept with it.
    /// </summary>
    private int BackdropOf(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        var kept = -1;
        for (var i = 0; i < entries.Length; i++)
        {
            if (!IsVeil(entries[i]))
                continue;
            var veil = entries[i].Visual!;
            if (!_places.TryGetValue(veil, out var place) || place.Alpha != entries[i].Alpha * veil.Alpha)
            {
                _veil = veil;
                return i;
            }
            if (veil == _veil || kept < 0)
                kept = i;
        }
        for (var i = kept + 1; kept >= 0 && i < entries.Length; i++)
            if (entries[i].Visual is Figure)
                return i;
        return Math.Max(kept, 0);
    }

    /// <summary>What was behind the veil and is no longer, or has come there, changes both pictures.</summary>
    private Damage DamageOf(Place place, bool isBehind, out bool hasCrossed)
    {
        hasCrossed = place.IsBehind != isBehind;
        place.IsBehind = isBehind;
        return isBehind || hasCrossed ? _behind : Damage;
    }

    /// <summary>Null where nothing is kept apart.</summary>
    private SKImage? DrawBackdrop()
    {
        if (!_hasBackdrop)
        {
            _behind.Clear();
            _isApart = false;
            return null;
        }
        // A veil has come, and what was shown until now is what lies behind it.
        if (!_isApart)
            _backdrop.Copy(Shown!);
        _isApart = true;
        if (_behind.Any)
            _backdrop.Draw(canvas => Draw(canvas, _behind, 0, PlacesBehind, backdrop: null), _behind);
        _behind.Clear();
        var pixels = _backdrop.Pixels;
        return SKImage.FromPixels(pixels.Info.WithAlphaType(SKAlphaType.Opaque), pixels.GetPixels(), pixels.RowBytes);
    }
}

using SkiaSharp;

namespace Engine;

// While a veil comes or goes, or something moves before it, nothing changes behind it. That is drawn once, and kept as a picture of its own.
internal sealed partial class Stage
{
    private readonly TiledPicture _backdrop = new();
    private readonly Damage _behind = new();
    private Visual? _veil;
    private int _placesBehind;

    /// <summary>For a picture that is drawn in memory; a graphics card would only wait for it.</summary>
    public bool KeepsBackdrop { get; init; }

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

    private void CountBehind()
    {
        var before = _placesBehind;
        _placesBehind = _shown.FindLastIndex(static place => place.IsBehind) + 1;
        if (_placesBehind > 0 && before == 0)
            _behind.AddAll();
        Damage.Add(_behind);
        if (_placesBehind > 0)
            return;
        _behind.Clear();
        _backdrop.Forget();
    }

    private void DrawBackdrop(SKCanvas canvas)
    {
        if (_behind.Any)
            _backdrop.Draw(picture => Draw(picture, _behind, 0, _placesBehind, evenHidden: false), _behind);
        _behind.Clear();
        var pixels = _backdrop.Pixels;
        using var image = SKImage.FromPixels(pixels.Info.WithAlphaType(SKAlphaType.Opaque), pixels.GetPixels(), pixels.RowBytes);
        canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default);
    }
}

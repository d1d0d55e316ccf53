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
    private int ChooseBackdropEntryCount(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        var veilIndex = -1;
        for (var i = 0; i < entries.Length; i++)
        {
            if (!IsVeil(entries[i]))
                continue;
            var veil = entries[i].Visual!;
            var isNew = !_drawnVisuals.TryGetValue(veil, out var drawnVeil);
            var isFading = isNew || drawnVeil!.Alpha != entries[i].Alpha * veil.Alpha;
            if (isFading)
            {
                _lastVeil = veil;
                return i;
            }
            if (veilIndex < 0 || veil == _lastVeil)
                veilIndex = i;
        }
        if (veilIndex < 0)
            return 0;
        // Figures never stop moving, so everything below the first figure in front of the veil belongs to the backdrop.
        for (var i = veilIndex + 1; i < entries.Length; i++)
            if (entries[i].Visual is Figure)
                return i;
        return veilIndex;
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
        {
            _backdrop.CopyFrom(TargetPicture!);
            _isBackdropDrawn = true;
        }
        if (_backdropDamage.HasDamage)
            _backdrop.Draw(canvas => Draw(canvas, _backdropDamage, 0, BackdropVisualCount, backdrop: null), _backdropDamage);
        _backdropDamage.Clear();
        var pixels = _backdrop.Pixels;
        var opaqueFormat = pixels.Info.WithAlphaType(SKAlphaType.Opaque);
        return SKImage.FromPixels(opaqueFormat, pixels.GetPixels(), pixels.RowBytes);
    }
}

namespace Engine;

public sealed partial class Figure
{
    private const int Channels = 7;
    private const float VisiblePixels = 0.25f;

    private readonly Dictionary<string, Rig.Piece?> _worn = [],
        _shown = [];
    private readonly Dictionary<Rig.Piece, Sprite> _sprites = new(ReferenceEqualityComparer.Instance);
    private readonly Dictionary<string, string> _dyes = [];
    private string[] _skins = [];
    private Rig? _rig;
    private float[] _pose = [];
    private float[]? _mixFrom;
    private float _mixAge;
    private int _mixTrack;
    private (int Parent, Vector2 Pivot)[] _joints = [];
    private (Matrix3x2 Matrix, float Alpha, bool Front, bool Known)[] _placed = [];

    /// <summary>Skins, looks, variants and dyes ("hair=honey"), parted by spaces; later ones win and unknown ones are skipped.</summary>
    public string Skin
    {
        get => string.Join(' ', _skins);
        set => SetSkins(value.Split(' ', StringSplitOptions.RemoveEmptyEntries));
    }

    /// <summary>The piece of the drawing that fills the node, in the SVG's numbers: a portrait. What lies outside is still drawn.</summary>
    public Rect? Crop { get; set; }

    private Rig? Rig => _rig ?? Assemble();

    private float MixSeconds => _tracks[_mixTrack]?.MixDuration ?? 0.15f;

    public void SetSkins(params IEnumerable<string> skins)
    {
        _skins = [.. skins];
        if (_rig is not null)
            Dress();
    }

    /// <summary>The variant that a slot wears.</summary>
    public string? Worn(string slot) => Rig is null ? null : _worn.GetValueOrDefault(slot)?.Variant;

    /// <summary>Where a bone's pivot is now, for things that follow it; the node's place if there is no such bone.</summary>
    public Vector2 BoneWorldPosition(string bone)
    {
        if (Rig?.BoneIndex(bone) is not (>= 0 and var index))
            return Node.WorldPosition;
        Pose();
        return Node.ToWorld(Vector2.Transform(_joints[index].Pivot, Placed(index).Matrix * ToCanvas()) * new Vector2(1, -1));
    }

    private Rig? Assemble()
    {
        if ((Art ?? Data?.Art) is not { } art)
            return null;
        var rig = _rig = Rig.Load(art);
        _joints =
        [
            .. rig.Bones.Select(bone =>
                (
                    rig.BoneIndex(Data?.Parents.GetValueOrDefault(bone.Name) ?? bone.Parent),
                    Data?.Pivots.GetValueOrDefault(bone.Name, bone.Pivot) ?? bone.Pivot
                )
            ),
        ];
        (_pose, _mixFrom) = (new float[rig.Bones.Count * Channels], null);
        _placed = new (Matrix3x2, float, bool, bool)[rig.Bones.Count];
        Dress();
        return rig;
    }

    private void Dress()
    {
        _worn.Clear();
        _dyes.Clear();
        _sprites.Clear();
        foreach (var piece in _rig!.Pieces.Where(piece => piece is { Slot: not null, ShownAtRest: true }))
            _worn[piece.Slot!] = piece;
        foreach (var name in _skins.SelectMany(skin => Data?.Skins.GetValueOrDefault(skin) ?? [skin]))
        {
            if (Data?.DyeOf(name) is var (dye, color))
            {
                _dyes[dye] = color;
            }
            else if (name.Split("--", 2) is [var slot, var variant])
            {
                var piece = _rig.Pieces.Find(piece => piece.Slot == slot && piece.Variant == variant);
                if (piece is not null || variant == "")
                    _worn[slot] = piece;
            }
            else if (_rig.Pieces.Exists(piece => piece.Looks.Contains(name)))
            {
                // A slot that belongs to looks, but has nothing for this one, stays empty.
                foreach (
                    var variants in _rig.Pieces.Where(piece => piece is { Slot: not null, Looks.Length: > 0 }).GroupBy(piece => piece.Slot!)
                )
                    _worn[variants.Key] = variants.FirstOrDefault(piece => piece.Looks.Contains(name));
            }
        }
    }

    private void BeginMix(int track)
    {
        if (_rig is null || _tracks[track] is null && track == 0)
            return;
        Pose();
        (_mixFrom, _mixAge, _mixTrack) = ([.. _pose], 0, track);
    }

    /// <param name="pixelsPerUnit">Of the drawing: movements too small for its pixels are left out. Without it the pose is exact.</param>
    private void Pose(float pixelsPerUnit = 0)
    {
        for (var i = 0; i < _pose.Length; i++)
            _pose[i] = AtRest(i);
        Array.Clear(_placed);
        _shown.Clear();
        foreach (var entry in _tracks)
        {
            if (entry is null)
                continue;
            var time = entry.ClipTime;
            foreach (var (bone, channel, curve) in entry.Clip.Curves)
                if (_rig!.BoneIndex(bone) is >= 0 and var index)
                    _pose[index * Channels + (int)channel] = curve.At(time);
            foreach (var (slot, steps) in entry.Clip.Shows)
                Show(slot, steps, time);
        }

        var mix = MixSeconds;
        if (_mixFrom is not null && _mixAge < mix)
            for (var i = 0; i < _pose.Length; i++)
                _pose[i] = Maths.Lerp(_mixFrom[i], _pose[i], Ease.InOutSine.At(_mixAge / mix));
        if (pixelsPerUnit > 0)
            LeaveOutTrifles(VisiblePixels / pixelsPerUnit);
    }

    // Breathing moves a figure by less than a pixel in most frames, and those frames need not be drawn.
    private void LeaveOutTrifles(float step)
    {
        var turn = step / (_rig!.Frame.Height / 3);
        for (var i = 0; i < _pose.Length; i++)
        {
            var least = (Channel)(i % Channels) switch
            {
                Channel.X or Channel.Y => step,
                Channel.Rotation => turn / Maths.DegreesToRadians,
                Channel.ScaleX or Channel.ScaleY => turn,
                _ => 1 / 64f,
            };
            _pose[i] = AtRest(i) + MathF.Round((_pose[i] - AtRest(i)) / least) * least;
        }
    }

    private static float AtRest(int index) => (Channel)(index % Channels) is Channel.ScaleX or Channel.ScaleY or Channel.Alpha ? 1 : 0;

    // "closed" means "closed-evening" on a face that wears the evening look; "*" leaves the slot to lower tracks.
    private void Show(string slot, (float Time, string Value)[] steps, float time)
    {
        var variant = "*";
        foreach (var step in steps)
            if (step.Time <= time)
                variant = step.Value;
        if (variant == "*")
            return;

        Rig.Piece? best = null;
        var look = _worn.GetValueOrDefault(slot)?.Looks is [var first, ..] ? first : null;
        foreach (var piece in _rig!.Pieces)
        {
            if (piece.Slot != slot || !piece.Variant!.StartsWith(variant, StringComparison.Ordinal))
                continue;
            var exact = piece.Variant.Length == variant.Length;
            if (
                exact
                    ? best is null
                    : piece.Variant[variant.Length] == '-' && look is not null && piece.Looks is [var own, ..] && own == look
            )
                best = piece;
        }
        _shown[slot] = best;
    }

    private (Matrix3x2 Matrix, float Alpha, bool Front, bool Known) Placed(int bone)
    {
        if (bone < 0)
            return (Matrix3x2.Identity, 1, false, true);
        if (_placed[bone].Known)
            return _placed[bone];
        // Should a drawing let it carry itself, the way round ends here.
        _placed[bone] = (Matrix3x2.Identity, 1, false, true);
        var (parent, pivot) = _joints[bone];
        var above = Placed(parent);
        var pose = _pose.AsSpan(bone * Channels, Channels);
        var own =
            Matrix3x2.CreateScale(pose[(int)Channel.ScaleX], pose[(int)Channel.ScaleY], pivot)
            * Matrix3x2.CreateRotation(pose[(int)Channel.Rotation] * Maths.DegreesToRadians, pivot)
            * Matrix3x2.CreateTranslation(pose[(int)Channel.X], pose[(int)Channel.Y]);
        return _placed[bone] = (
            own * above.Matrix,
            above.Alpha * pose[(int)Channel.Alpha],
            above.Front || pose[(int)Channel.Front] > 0.5f,
            true
        );
    }
}

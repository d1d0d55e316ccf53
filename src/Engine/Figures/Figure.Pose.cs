/*
 * Works out which pieces a figure wears and how its bones stand at this moment. LoadRig sizes the
 * arrays and applies the skins once the art is known. UpdatePose then rebuilds the pose from
 * nothing on each call: rest values, the clips track by track, the mix from an earlier pose, and
 * rounding if asked for. GetBoneTransform turns the pose into matrices on demand and remembers
 * them until the next UpdatePose, so it has to be called after that.
 */
namespace Engine;

public sealed partial class Figure
{
    /// <summary>
    /// The values of a bone lie side by side: bone 2 has the indices 14 to 20, and the channel is
    /// added to 14.
    /// </summary>
    private const int ChannelCount = 7;
    private const float MinVisiblePixels = 0.25f;

    /// <summary>
    /// A null piece means that the slot is deliberately empty.
    /// </summary>
    private readonly Dictionary<string, Rig.Piece?> _wornPiecesBySlot = [],
        _clipPiecesBySlot = [];
    private readonly Dictionary<Rig.Piece, Sprite> _spritesByPiece = new(ReferenceEqualityComparer.Instance);
    private readonly Dictionary<string, string> _colorsByDye = [];
    private string[] _skins = [];
    private Rig? _rig;
    private float[] _poseValues = [];
    private float[]? _mixStartPose;
    private float _mixSeconds;
    private int _mixTrack;
    private (int Parent, Vector2 Pivot)[] _bones = [];
    private (Matrix3x2 Matrix, float Alpha, bool Front, bool Known)[] _boneTransforms = [];

    /// <summary>Skins, looks, variants and dyes ("hair=honey"), parted by spaces; later ones win and unknown ones are skipped.</summary>
    public string Skin
    {
        get => string.Join(' ', _skins);
        set => SetSkins(value.Split(' ', StringSplitOptions.RemoveEmptyEntries));
    }

    /// <summary>The piece of the drawing that fills the node, in the SVG's numbers: a portrait. What lies outside is still drawn.</summary>
    public Rect? Crop { get; set; }

    /// <summary>
    /// Loads on first use, and tries again at each read while there is no art. Methods that use
    /// _rig directly rely on a caller having come through here.
    /// </summary>
    private Rig? Rig => _rig ?? LoadRig();

    private float CurrentMixDuration => _playbacksByTrack[_mixTrack]?.MixDuration ?? 0.15f;

    public void SetSkins(params IEnumerable<string> skins)
    {
        _skins = [.. skins];
        // Before loading, the names are only stored; LoadRig applies them.
        if (_rig is not null)
            ApplySkins();
    }

    /// <summary>The variant that a slot wears.</summary>
    public string? GetWornVariant(string slot) => Rig is null ? null : _wornPiecesBySlot.GetValueOrDefault(slot)?.Variant;

    /// <summary>Where a bone's pivot is now, for things that follow it; the node's place if there is no such bone.</summary>
    public Vector2 GetBoneWorldPosition(string bone)
    {
        if (Rig?.FindBoneIndex(bone) is not (>= 0 and var index))
            return Node.WorldPosition;
        UpdatePose();
        // The pivot goes through the bone into canvas space, where y points down, so y is flipped
        // for the node's space.
        return Node.LocalToWorld(
            Vector2.Transform(_bones[index].Pivot, GetBoneTransform(index).Matrix * GetCanvasMatrix()) * new Vector2(1, -1)
        );
    }

    private Rig? LoadRig()
    {
        if ((Art ?? Data?.ArtName) is not { } art)
            return null;
        var rig = _rig = Rig.Load(art);
        // The figure's data may replace the parent or pivot that the drawing gives. A parent that
        // is not found has a negative index, which ends the chain in GetBoneTransform.
        _bones =
        [
            .. rig.Bones.Select(bone =>
                (
                    rig.FindBoneIndex(Data?.ParentsByBone.GetValueOrDefault(bone.Name) ?? bone.Parent),
                    Data?.PivotsByBone.GetValueOrDefault(bone.Name, bone.Pivot) ?? bone.Pivot
                )
            ),
        ];
        (_poseValues, _mixStartPose) = (new float[rig.Bones.Count * ChannelCount], null);
        _boneTransforms = new (Matrix3x2, float, bool, bool)[rig.Bones.Count];
        ApplySkins();
        return rig;
    }

    private void ApplySkins()
    {
        _wornPiecesBySlot.Clear();
        _colorsByDye.Clear();
        // The dyes are part of the sprites, so these have to be made again.
        _spritesByPiece.Clear();
        foreach (var piece in _rig!.Pieces.Where(piece => piece is { Slot: not null, IsShownByDefault: true }))
            _wornPiecesBySlot[piece.Slot!] = piece;
        // A skin known to the data stands for its parts, which are not expanded further. Order
        // matters: a look followed by "hat--" leaves the hat off, while the reverse lets the look
        // fill that slot again.
        foreach (var name in _skins.SelectMany(skin => Data?.PartsBySkin.GetValueOrDefault(skin) ?? [skin]))
        {
            if (Data?.FindDye(name) is var (dye, color))
            {
                _colorsByDye[dye] = color;
            }
            else if (name.Split("--", 2) is [var slot, var variant])
            {
                var piece = _rig.Pieces.Find(piece => piece.Slot == slot && piece.Variant == variant);
                // An empty variant clears the slot, but an unknown one leaves it as it was.
                if (piece is not null || variant == "")
                    _wornPiecesBySlot[slot] = piece;
            }
            else if (_rig.Pieces.Exists(piece => piece.OutfitNames.Contains(name)))
            {
                // A slot that belongs to looks, but has nothing for this one, stays empty.
                foreach (
                    var variants in _rig
                        .Pieces.Where(piece => piece is { Slot: not null, OutfitNames.Length: > 0 })
                        .GroupBy(piece => piece.Slot!)
                )
                    _wornPiecesBySlot[variants.Key] = variants.FirstOrDefault(piece => piece.OutfitNames.Contains(name));
            }
        }
    }

    private void StartMix(int track)
    {
        // Track 0 with nothing playing has no pose worth mixing from. A higher track may be empty,
        // since the tracks below it still give a pose.
        if (_rig is null || _playbacksByTrack[track] is null && track == 0)
            return;
        // Call this before the clip on the track is replaced, or the new clip would already be in
        // the start pose. A mix still under way is included, so a second change starts from the
        // halfway pose without a jump. The values are copied because UpdatePose overwrites them.
        UpdatePose();
        (_mixStartPose, _mixSeconds, _mixTrack) = ([.. _poseValues], 0, track);
    }

    /// <param name="pixelsPerUnit">Of the drawing: movements too small for its pixels are left out. Without it the pose is exact.</param>
    private void UpdatePose(float pixelsPerUnit = 0)
    {
        // Clips set only the channels for which they have curves; without this, the others would
        // keep values from an earlier pose.
        for (var i = 0; i < _poseValues.Length; i++)
            _poseValues[i] = GetRestValue(i);
        Array.Clear(_boneTransforms);
        _clipPiecesBySlot.Clear();
        // Values are replaced, not added, so where two tracks move the same channel, the higher
        // one wins.
        foreach (var entry in _playbacksByTrack)
        {
            if (entry is null)
                continue;
            var time = entry.SecondsInClip;
            foreach (var (bone, channel, curve) in entry.Clip.Curves)
                if (_rig!.FindBoneIndex(bone) is >= 0 and var index)
                    _poseValues[index * ChannelCount + (int)channel] = curve.Evaluate(time);
            foreach (var (slot, steps) in entry.Clip.VariantChanges)
                ShowVariant(slot, steps, time);
        }

        var mix = CurrentMixDuration;
        // Halfway through, at 0.075 of 0.15 seconds, each value is midway between both poses. A
        // duration of 0 skips the mix, and with it the division by zero. Variants are not mixed
        // but switch at once.
        if (_mixStartPose is not null && _mixSeconds < mix)
            for (var i = 0; i < _poseValues.Length; i++)
                _poseValues[i] = Maths.Lerp(_mixStartPose[i], _poseValues[i], Ease.InOutSine.Evaluate(_mixSeconds / mix));
        if (pixelsPerUnit > 0)
            RoundPose(MinVisiblePixels / pixelsPerUnit);
    }

    // Breathing moves a figure by less than a pixel in most frames, and those frames need not be drawn.
    private void RoundPose(float step)
    {
        // The angle in radians that moves a point a third of the figure's height away by one step.
        // With a height of 300 and a step of 0.125, it is 0.00125, or about 0.07 degrees; as a
        // change in scale, it moves that point equally far.
        var turn = step / (_rig!.ViewBox.Height / 3);
        for (var i = 0; i < _poseValues.Length; i++)
        {
            var least = (PoseChannel)(i % ChannelCount) switch
            {
                PoseChannel.X or PoseChannel.Y => step,
                PoseChannel.Rotation => turn / Maths.DegreesToRadians,
                PoseChannel.ScaleX or PoseChannel.ScaleY => turn,
                _ => 1 / 64f,
            };
            // Rounding counts from the rest value, so a resting bone stays exact. With a step of
            // 0.125, an offset of 0.3 becomes 0.25.
            _poseValues[i] = GetRestValue(i) + MathF.Round((_poseValues[i] - GetRestValue(i)) / least) * least;
        }
    }

    private static float GetRestValue(int index) =>
        (PoseChannel)(index % ChannelCount) is PoseChannel.ScaleX or PoseChannel.ScaleY or PoseChannel.Alpha ? 1 : 0;

    // "closed" means "closed-evening" on a face that wears the evening look; "*" leaves the slot to lower tracks.
    private void ShowVariant(string slot, (float Time, string Value)[] steps, float time)
    {
        var variant = "*";
        // The last step that has begun counts, so the steps must be in order of time. Before the
        // first one, the slot is left alone.
        foreach (var step in steps)
            if (step.Time <= time)
                variant = step.Value;
        if (variant == "*")
            return;

        Rig.Piece? best = null;
        var look = _wornPiecesBySlot.GetValueOrDefault(slot)?.OutfitNames is [var first, ..] ? first : null;
        foreach (var piece in _rig!.Pieces)
        {
            if (piece.Slot != slot || !piece.Variant!.StartsWith(variant, StringComparison.Ordinal))
                continue;
            // An exact match is only a fallback: it is taken if nothing was found yet, whereas a
            // variant for the worn look replaces it in either order. The length is compared first,
            // as an exact match has no character after the prefix.
            var exact = piece.Variant.Length == variant.Length;
            if (
                exact
                    ? best is null
                    : piece.Variant[variant.Length] == '-' && look is not null && piece.OutfitNames is [var own, ..] && own == look
            )
                best = piece;
        }
        // If nothing matched, this stores null.
        _clipPiecesBySlot[slot] = best;
    }

    private (Matrix3x2 Matrix, float Alpha, bool Front, bool Known) GetBoneTransform(int bone)
    {
        if (bone < 0)
            return (Matrix3x2.Identity, 1, false, true);
        if (_boneTransforms[bone].Known)
            return _boneTransforms[bone];
        // Should a drawing let it carry itself, the way round ends here.
        _boneTransforms[bone] = (Matrix3x2.Identity, 1, false, true);
        var (parent, pivot) = _bones[bone];
        var above = GetBoneTransform(parent);
        var pose = _poseValues.AsSpan(bone * ChannelCount, ChannelCount);
        // Scale, rotation and shift apply in this order, about a pivot in the drawing's own
        // coordinates, so a bone at rest gives the identity.
        var own =
            Matrix3x2.CreateScale(pose[(int)PoseChannel.ScaleX], pose[(int)PoseChannel.ScaleY], pivot)
            * Matrix3x2.CreateRotation(pose[(int)PoseChannel.Rotation] * Maths.DegreesToRadians, pivot)
            * Matrix3x2.CreateTranslation(pose[(int)PoseChannel.X], pose[(int)PoseChannel.Y]);
        // The parent's movement comes after the bone's own. Opacities multiply, so 0.5 under 0.5
        // gives 0.25, and a bone in front brings its descendants along.
        return _boneTransforms[bone] = (
            own * above.Matrix,
            above.Alpha * pose[(int)PoseChannel.Alpha],
            above.Front || pose[(int)PoseChannel.Front] > 0.5f,
            true
        );
    }
}

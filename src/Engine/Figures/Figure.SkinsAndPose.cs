/*
 * Dresses a figure in its skins and works out where its bones are at the current moment. The
 * drawing is loaded on first use, which sizes the pose arrays and applies the requested skins to
 * the slots and dyes. UpdatePose then rebuilds the pose from the defaults, the clips on the tracks
 * and a running blend, and clears the cached transforms. GetBoneTransform fills that cache again
 * on demand, parents before children. Pose values lie in one flat array, so a bone's block starts
 * at its index times PoseValuesPerBone.
 */
namespace Engine;

public sealed partial class Figure
{
    /// <summary>
    /// Must equal the number of PoseChannel members, because the channel number is the offset
    /// within a bone's block.
    /// </summary>
    private const int PoseValuesPerBone = 7;
    private const float MinVisibleMovementPixels = 0.25f;

    /// <summary>
    /// A key with a null value means that the slot is deliberately empty. The overrides come from
    /// clips and are rebuilt by each UpdatePose, while the worn pieces stay until the skins are
    /// applied again.
    /// </summary>
    private readonly Dictionary<string, FigureRig.Piece?> _wornPiecesBySlot = [],
        _pieceOverridesBySlot = [];
    private readonly Dictionary<FigureRig.Piece, Sprite> _spritesByPiece = new(ReferenceEqualityComparer.Instance);
    private readonly Dictionary<string, string> _colorsByDye = [];
    private string[] _skins = [];
    private FigureRig? _rig;
    private float[] _poseValues = [];
    private float[]? _blendStartPose;
    private float _secondsSincePoseBlendStart;
    /// <summary>
    /// The track whose playback sets the length of the blend. It is looked up while blending, so a
    /// PoseBlendSeconds that is set just after PlayClip still counts.
    /// </summary>
    private int _blendingTrackIndex;
    private (int Parent, Vector2 Pivot)[] _parentsAndPivotsByBone = [];
    /// <summary>
    /// Known is false after UpdatePose has cleared the array, and marks the entries that must be
    /// calculated again.
    /// </summary>
    private (Matrix3x2 Matrix, float Alpha, bool Front, bool Known)[] _transformsByBone = [];

    /// <summary>
    /// The names of skins, outfits, variants and dyes (such as "hair=honey"), separated by spaces. Later names override earlier ones, and
    /// unknown names are ignored.
    /// </summary>
    public string Skin
    {
        get => string.Join(' ', _skins);
        set => SetSkins(value.Split(' ', StringSplitOptions.RemoveEmptyEntries));
    }

    /// <summary>The part of the drawing that fills the node, in the units of the SVG. Parts outside are still drawn.</summary>
    public Rect? Crop { get; set; }

    /// <summary>
    /// Setting Data or Art resets _rig, and the next read of this property loads the new drawing.
    /// </summary>
    private FigureRig? Rig => _rig ?? LoadRig();

    /// <summary>
    /// The track has no playback after its clip was stopped, so the return to the lower tracks
    /// takes the default time.
    /// </summary>
    private float CurrentPoseBlendSeconds => _playbacksByTrack[_blendingTrackIndex]?.PoseBlendSeconds ?? 0.15f;

    public void SetSkins(params IEnumerable<string> skins)
    {
        // The names are kept even without a drawing, because LoadRig applies them later.
        _skins = [.. skins];
        if (_rig is not null)
            ApplySkins();
    }

    /// <summary>
    /// Reading Rig first matters: it loads the drawing and thereby fills the worn pieces.
    /// </summary>
    public string? GetVariantWornInSlot(string slot) => Rig is null ? null : _wornPiecesBySlot.GetValueOrDefault(slot)?.Variant;

    /// <summary>
    /// Returns the current position of a bone's pivot, for nodes that follow it, or the position of the node if there is no such bone.
    /// </summary>
    public Vector2 GetBoneWorldPosition(string boneName)
    {
        var index = Rig?.FindBoneIndex(boneName) ?? -1;
        if (index < 0)
            return Node.WorldPosition;
        // Called without a pixel size, so followers get the exact pose and not the rounded one.
        UpdatePose();
        var canvasPosition = Vector2.Transform(_parentsAndPivotsByBone[index].Pivot, GetBoneTransform(index).Matrix * GetCanvasMatrix());
        // The canvas counts y downwards and the node upwards, hence the changed sign.
        return Node.LocalToWorld(new Vector2(canvasPosition.X, -canvasPosition.Y));
    }

    private FigureRig? LoadRig()
    {
        var art = Art ?? Data?.ArtName;
        if (art is null)
            return null;
        var rig = FigureRig.Load(art);
        // Must be set before ApplySkins, which reads the pieces from _rig.
        _rig = rig;
        _parentsAndPivotsByBone = [.. rig.Bones.Select(bone => GetParentAndPivot(rig, bone))];
        _poseValues = new float[rig.Bones.Count * PoseValuesPerBone];
        // A pose saved from the previous drawing may have another number of bones, so its blend is
        // dropped.
        _blendStartPose = null;
        _transformsByBone = new (Matrix3x2, float, bool, bool)[rig.Bones.Count];
        ApplySkins();
        return rig;
    }

    /// <summary>
    /// The figure's data overrides the parent and pivot of the drawing. A parent that is not found
    /// gets a negative index, which GetBoneTransform treats as the root.
    /// </summary>
    private (int Parent, Vector2 Pivot) GetParentAndPivot(FigureRig rig, FigureRig.Bone bone)
    {
        var parentName = Data?.ParentsByBone.GetValueOrDefault(bone.Name) ?? bone.Parent;
        var pivot = Data?.PivotsByBone.GetValueOrDefault(bone.Name, bone.Pivot) ?? bone.Pivot;
        return (rig.FindBoneIndex(parentName), pivot);
    }

    private void ApplySkins()
    {
        // Starts from nothing, so that a skin which was taken off leaves no pieces or colors
        // behind. Defaults come first, and the skins then replace them in the order of their
        // names.
        _wornPiecesBySlot.Clear();
        _colorsByDye.Clear();
        _spritesByPiece.Clear();
        foreach (var piece in _rig!.Pieces.Where(piece => piece is { Slot: not null, IsShownByDefault: true }))
            _wornPiecesBySlot[piece.Slot!] = piece;
        // A skin is replaced by its parts one level deep. A name that is no skin stands for
        // itself, such as "outfit--gown" or "hair=honey".
        foreach (var name in _skins.SelectMany(skin => Data?.PartNamesBySkin.GetValueOrDefault(skin) ?? [skin]))
            ApplySkin(name);
    }

    private void ApplySkin(string skin)
    {
        var dye = Data?.FindDyeAndColor(skin);
        if (dye is not null)
        {
            _colorsByDye[dye.Value.Dye] = dye.Value.Color;
            return;
        }
        // Splits at the first "--" only: "necklace--" gives the slot "necklace" and an empty
        // variant, which empties the slot.
        var slotAndVariant = skin.Split("--", 2);
        if (slotAndVariant.Length == 2)
            WearVariant(slotAndVariant[0], slotAndVariant[1]);
        else
            WearOutfit(skin);
    }

    private void WearVariant(string slot, string variant)
    {
        var piece = _rig!.Pieces.Find(piece => piece.Slot == slot && piece.Variant == variant);
        // An unknown variant changes nothing, whereas an empty one stores null if no piece matches
        // it.
        if (piece is not null || variant == "")
            _wornPiecesBySlot[slot] = piece;
    }

    private void WearOutfit(string outfit)
    {
        // Without this check, an unknown name would empty all slots that have outfit pieces.
        if (!_rig!.Pieces.Exists(piece => piece.OutfitNames.Contains(outfit)))
            return;
        // If a slot has pieces for some outfits, but none for this outfit, the slot stays empty.
        var piecesBySlot = _rig.Pieces.Where(piece => piece is { Slot: not null, OutfitNames.Length: > 0 }).GroupBy(piece => piece.Slot!);
        foreach (var pieces in piecesBySlot)
            _wornPiecesBySlot[pieces.Key] = pieces.FirstOrDefault(piece => piece.OutfitNames.Contains(outfit));
    }

    /// <summary>
    /// Must run before the track's playback is replaced, because it saves the pose that the old
    /// clips give. If a blend is still running, its in-between pose is saved, so the figure does
    /// not jump.
    /// </summary>
    private void StartPoseBlend(int track)
    {
        // The first clip on the lowest track starts at once, as there is no earlier clip to blend
        // from.
        var isFirstClip = track == 0 && _playbacksByTrack[track] is null;
        if (_rig is null || isFirstClip)
            return;
        UpdatePose();
        _blendStartPose = [.. _poseValues];
        _secondsSincePoseBlendStart = 0;
        _blendingTrackIndex = track;
    }

    /// <param name="pixelsPerUnit">
    /// Pixels per unit of the drawing. Movements that are too small to be visible are left out. 0 calculates the exact pose.
    /// </param>
    private void UpdatePose(float pixelsPerUnit = 0)
    {
        for (var i = 0; i < _poseValues.Length; i++)
            _poseValues[i] = GetDefaultValueOfPoseChannel(i);
        Array.Clear(_transformsByBone);
        _pieceOverridesBySlot.Clear();
        // Goes from the lowest track to the highest, so that later writes override earlier ones.
        // Channels without a curve keep the value of the tracks below.
        foreach (var playback in _playbacksByTrack)
            if (playback is not null)
                ApplyClipToPose(playback.Clip, playback.ClipPositionSeconds);
        BlendWithStartPose();
        if (pixelsPerUnit > 0)
            RoundPoseToSkipInvisibleMovements(MinVisibleMovementPixels / pixelsPerUnit);
    }

    private void ApplyClipToPose(FigureClip clip, float time)
    {
        foreach (var (bone, channel, curve) in clip.BoneCurves)
        {
            var boneIndex = _rig!.FindBoneIndex(bone);
            // For example, the rotation (channel 2) of bone 3 is at 3 * 7 + 2 = 23.
            if (boneIndex >= 0)
                _poseValues[boneIndex * PoseValuesPerBone + (int)channel] = curve.Evaluate(time);
        }
        foreach (var (slot, steps) in clip.VariantChanges)
            ShowVariantAtTime(slot, steps, time);
    }

    private void BlendWithStartPose()
    {
        var blendSeconds = CurrentPoseBlendSeconds;
        // A blend time of 0 also returns here, which avoids a division by zero.
        if (_blendStartPose is null || _secondsSincePoseBlendStart >= blendSeconds)
            return;
        var share = Ease.InOutSine.Evaluate(_secondsSincePoseBlendStart / blendSeconds);
        // Halfway, after 0.075 of 0.15 seconds, the share is 0.5. Variants are not blended but
        // change at once.
        for (var i = 0; i < _poseValues.Length; i++)
            _poseValues[i] = Maths.Lerp(_blendStartPose[i], _poseValues[i], share);
    }

    // Rounds the pose, so that frames in which breathing moves the figure by less than a pixel need not be drawn.
    private void RoundPoseToSkipInvisibleMovements(float minVisibleDistance)
    {
        const float AlphaStep = 1 / 64f;
        // Turns a distance into an angle or a change of scale, as seen at the end of a bone a
        // third as long as the drawing is high. With a height of 300 and a distance of 0.125, the
        // step is 0.125 / 100 = 0.00125 radians, or about 0.07 degrees.
        var typicalBoneLength = _rig!.ViewBox.Height / 3;
        var minVisibleRadians = minVisibleDistance / typicalBoneLength;
        var minVisibleScaleChange = minVisibleDistance / typicalBoneLength;
        for (var i = 0; i < _poseValues.Length; i++)
        {
            var step = (PoseChannel)(i % PoseValuesPerBone) switch
            {
                PoseChannel.X or PoseChannel.Y => minVisibleDistance,
                PoseChannel.Rotation => minVisibleRadians / Maths.DegreesToRadians,
                PoseChannel.ScaleX or PoseChannel.ScaleY => minVisibleScaleChange,
                _ => AlphaStep,
            };
            var defaultValue = GetDefaultValueOfPoseChannel(i);
            // Steps are counted from the default value, so a channel at rest stays exactly at 0 or
            // 1.
            _poseValues[i] = defaultValue + MathF.Round((_poseValues[i] - defaultValue) / step) * step;
        }
    }

    private static float GetDefaultValueOfPoseChannel(int index) =>
        (PoseChannel)(index % PoseValuesPerBone) is PoseChannel.ScaleX or PoseChannel.ScaleY or PoseChannel.Alpha ? 1 : 0;

    // Shows the variant that a clip defines for a slot at the given time. For example, "closed" shows "closed-evening" if the face belongs
    // to the outfit "evening", and "*" keeps the variant that lower tracks have set.
    private void ShowVariantAtTime(string slot, (float Time, string Value)[] timedVariants, float time)
    {
        // Before the first step's time nothing is overridden. The last matching step wins, so the
        // steps must be in ascending order of time.
        var variant = "*";
        foreach (var step in timedVariants)
            if (step.Time <= time)
                variant = step.Value;
        if (variant != "*")
            _pieceOverridesBySlot[slot] = FindPieceMatchingWornOutfit(slot, variant);
    }

    private FigureRig.Piece? FindPieceMatchingWornOutfit(string slot, string variant)
    {
        // Uses the worn piece and not an override, so a lower track's change of the face does not
        // affect which outfit is matched.
        var wornOutfit = GetFirstOutfitName(_wornPiecesBySlot.GetValueOrDefault(slot));
        FigureRig.Piece? plainPiece = null;
        FigureRig.Piece? outfitPiece = null;
        foreach (var piece in _rig!.Pieces)
        {
            if (piece.Slot != slot || !piece.Variant!.StartsWith(variant, StringComparison.Ordinal))
                continue;
            // For "closed", the piece "closed" has an empty suffix and "closed-evening" has
            // "-evening", while "closedness" is passed over. The outfit is compared by the piece's
            // first outfit name, not by the suffix.
            var suffix = piece.Variant.AsSpan(variant.Length);
            if (suffix.IsEmpty)
                plainPiece = piece;
            else if (suffix[0] == '-' && wornOutfit is not null && GetFirstOutfitName(piece) == wornOutfit)
                outfitPiece = piece;
        }
        return outfitPiece ?? plainPiece;
    }

    private static string? GetFirstOutfitName(FigureRig.Piece? piece) => piece is { OutfitNames.Length: > 0 } ? piece.OutfitNames[0] : null;

    private (Matrix3x2 Matrix, float Alpha, bool Front, bool Known) GetBoneTransform(int boneIndex)
    {
        // The parent of a root bone: it changes nothing and ends the recursion.
        if (boneIndex < 0)
            return (Matrix3x2.Identity, Alpha: 1, Front: false, Known: true);
        if (!_transformsByBone[boneIndex].Known)
        {
            // This provisional value ends the recursion if a drawing wrongly makes a bone its own ancestor.
            _transformsByBone[boneIndex] = (Matrix3x2.Identity, Alpha: 1, Front: false, Known: true);
            _transformsByBone[boneIndex] = CalculateBoneTransform(boneIndex);
        }
        return _transformsByBone[boneIndex];
    }

    private (Matrix3x2 Matrix, float Alpha, bool Front, bool Known) CalculateBoneTransform(int boneIndex)
    {
        var (parentIndex, pivot) = _parentsAndPivotsByBone[boneIndex];
        var parent = GetBoneTransform(parentIndex);
        var pose = _poseValues.AsSpan(boneIndex * PoseValuesPerBone, PoseValuesPerBone);
        // Vectors are multiplied from the left, so the bone is scaled, then turned, both about its
        // pivot, then moved, and last follows its parent. Another order would skew or displace it.
        var matrix =
            Matrix3x2.CreateScale(pose[(int)PoseChannel.ScaleX], pose[(int)PoseChannel.ScaleY], pivot)
            * Matrix3x2.CreateRotation(pose[(int)PoseChannel.Rotation] * Maths.DegreesToRadians, pivot)
            * Matrix3x2.CreateTranslation(pose[(int)PoseChannel.X], pose[(int)PoseChannel.Y]);
        // Opacity multiplies down the chain: 0.5 under a parent of 0.5 gives 0.25. A bone is also
        // in front if its parent is.
        var alpha = parent.Alpha * pose[(int)PoseChannel.Alpha];
        var isInFront = parent.Front || pose[(int)PoseChannel.Front] > 0.5f;
        return (matrix * parent.Matrix, alpha, isInFront, Known: true);
    }
}

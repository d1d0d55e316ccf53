/*
 * Fills and plays the page that presents the finished character as a post. InitializePost sets the
 * texts, the two extra figures and a grey heart at zero likes, so it has to run before
 * AnimatePost. That moves the character's own node into the photo, freezes her pose, lets the
 * likes count up and only then brings the continue button.
 */
namespace RibbonRoom;

// The second page of the reveal, with the character before and after the makeover, and a growing number of likes.
public sealed partial class RevealSceneController
{
    private const float PostCharacterY = -457,
        LikesDelaySeconds = 1,
        PostButtonDelaySeconds = 1.5f,
        HeartBeatSeconds = 0.25f;
    private const float MaxLikes = 2000,
        MinLikesFactor = 0.375f;

    public Node PostPhotoMask = null!;
    public Picture PostBackground = null!,
        HeartImage = null!;
    public Figure BeforeFigure = null!,
        ProfileFigure = null!;
    public Label PostNameText = null!,
        LikeCountText = null!;
    public Particles HeartParticle = null!;

    private void InitializePost(MetaVisitData character)
    {
        PostNameText.Text = character.GetName();
        PostBackground.Color = character.CardColor;
        character.PictureBeforeMakeover.ShowOn(BeforeFigure);
        new CharacterPicture(CharacterFigure.Figure.Skin.Split(' '), "smile").ShowOn(ProfileFigure);
        HeartImage.Saturation = 0;
        ShowLikeCount(0);
    }

    private async Task AnimatePost()
    {
        // Input stays blocked through all the waits below, until the method ends.
        using var hold = ScreenInput.Block();
        ShowPage(isPost: true);
        // The node takes on the mask's space without keeping its world transform, so scale and
        // position are set afresh right after.
        _characterNode.SetParent(PostPhotoMask, keepWorldTransform: false);
        _characterNode.Scale = _characterScaleAtHome;
        _characterNode.AnchoredPosition = new(0, CharacterFigure.CharacterData.PostOffsetY + PostCharacterY);
        CharacterFigure.Figure.PlayClip("photo", track: 2);

        await Async.Delay(LikesDelaySeconds, DestroyToken);
        // The delay before this lets the clip move her into the pose that the freeze then holds.
        CharacterFigure.Figure.IsFrozen = true;
        await AnimateLikes();
        await ShowContinueButton(PostButtonDelaySeconds);
    }

    private async Task AnimateLikes()
    {
        HeartImage.Saturation = 1;
        HeartParticle.Play();
        SoundEffects.Play(SoundController.Sounds.RevealLikes);
        var seconds = MasterController.Instance.GameConfig.RevealLikeIncreaseDurationSeconds;
        // The target lies between 0.375 * 2000 = 750 and 2000 likes.
        var count = Tween
            .AnimateValue(0, Rng.PickCosmeticInRange(MinLikesFactor, 1) * MaxLikes, seconds, ShowLikeCount, Node)
            .SetEase(Ease.Linear);
        // The count is checked only between beats, so the last beat may end up to 0.25 seconds
        // after the number stops.
        while (count.IsRunning)
        {
            HeartImage.Node.SetScale(1.3f);
            await HeartImage.Node.ScaleTo(1, HeartBeatSeconds).WaitForEnd(DestroyToken);
        }
        HeartParticle.Stop();
    }

    private void ShowLikeCount(float likeCount) => LikeCountText.Text = Localizer.GetText("key_reveal_likes", (int)likeCount);
}

/*
 * Fills the post when the reveal starts, while its page is still hidden, and plays it once the
 * flash covers the change of pages. The character herself is moved into the photo, posed and
 * frozen, and then the likes count up beside a beating heart. Last comes the continue button,
 * which leads out of the reveal. The steps are awaited one after another under a single input
 * block.
 */
namespace RibbonRoom;

// The second page of the reveal: a post in a social network, with pictures from before and after the makeover.
public sealed partial class MakeoverRevealController
{
    private const float SocialPostCharacterY = -457,
        LikesDelaySeconds = 1,
        SocialPostButtonDelaySeconds = 1.5f,
        HeartBeatSeconds = 0.25f;
    /// <summary>
    /// The count ends between 0.375 * 2000 = 750 and 2000 likes.
    /// </summary>
    private const float MaxLikeCount = 2000,
        MinLikeCountAsFractionOfMax = 0.375f;

    public Node SocialPostPhotoMask = null!;
    public Picture SocialPostBackground = null!,
        SocialPostHeartImage = null!;
    public Figure FigureBeforeMakeover = null!,
        SocialPostProfileFigure = null!;
    public Label SocialPostNameText = null!,
        LikeCountText = null!;
    public Particles HeartParticle = null!;

    private void InitializeSocialPost(CharacterProfile character)
    {
        SocialPostNameText.Text = character.GetCharacterName();
        SocialPostBackground.Color = character.CardColor;
        character.AppearanceBeforeMakeover.ShowOnFigure(FigureBeforeMakeover);
        // Built from the skin she wears now, split at the spaces into its names, so the profile
        // shows her after the makeover.
        new CharacterAppearance(AnimatedCharacter.Figure.Skin.Split(' '), "smile").ShowOnFigure(SocialPostProfileFigure);
        // The heart stays grey and the count at 0 until PlayLikesAnimation starts.
        SocialPostHeartImage.Saturation = 0;
        ShowLikeCount(0);
    }

    private async Task PlaySocialPostAnimation()
    {
        using var inputBlock = InputBlocker.Block();
        // This also ends the spotlight and firework loops, which check the shown page before each
        // round.
        ShowPage(isSocialPostPage: true);
        CharacterNode.SetParent(SocialPostPhotoMask, keepWorldTransform: false);
        // Undoes the smaller scale of the spotlight page, so that the photo shows her at the size
        // she had at home.
        CharacterNode.Scale = _characterScaleAtHome;
        // The offset of the character shifts the common height: 20 gives -437.
        CharacterNode.AnchoredPosition = new(0, AnimatedCharacter.CharacterVisuals.SocialPostOffsetY + SocialPostCharacterY);
        AnimatedCharacter.Figure.PlayClip("photo", track: 2);

        await Async.Delay(LikesDelaySeconds, DestroyToken);
        // She has had a second to take the pose and now stands still like a photo until
        // FinishReveal releases her.
        AnimatedCharacter.Figure.IsFrozen = true;
        await PlayLikesAnimation();
        await ShowContinueButton(SocialPostButtonDelaySeconds);
    }

    private async Task PlayLikesAnimation()
    {
        SocialPostHeartImage.Saturation = 1;
        HeartParticle.Play();
        SoundEffects.Play(SoundController.Sounds.RevealLikes);
        var seconds = CurrentGame.GameConfig.RevealLikeIncreaseDurationSeconds;
        var likeCount = Rng.PickInRangeForVisualEffect(MinLikeCountAsFractionOfMax, 1) * MaxLikeCount;
        var countAnimation = Tween.AnimateValue(0, likeCount, seconds, ShowLikeCount, Node).SetEase(Ease.Linear);
        // Each beat is awaited in full, so the last one may end up to 0.25 seconds after the
        // count. Only then do the particles stop.
        while (countAnimation.IsRunning)
        {
            SocialPostHeartImage.Node.SetScale(1.3f);
            await SocialPostHeartImage.Node.ScaleTo(1, HeartBeatSeconds).WaitForEnd(DestroyToken);
        }
        HeartParticle.Stop();
    }

    /// <summary>
    /// The cast cuts off the fraction, so 1234.9 is shown as 1234 while the number runs.
    /// </summary>
    private void ShowLikeCount(float likeCount) => LikeCountText.Text = Localizer.GetText("key_reveal_likes", (int)likeCount);
}

namespace RibbonRoom;

// The second page: before and after side by side, and the likes coming in.
public sealed partial class RevealSceneController
{
    private const float PostDrop = -457,
        LikesDelay = 1,
        SecondButtonDelay = 1.5f,
        BeatSeconds = 0.25f;
    private const float MostLikes = 2000,
        LeastShareOfLikes = 0.375f;

    public Node SecondParentMask = null!;
    public Picture InstagramBackground = null!,
        HeartImage = null!;
    public Figure IncompleteCharImage = null!,
        CompletedProfileImage = null!;
    public Label PostNameText = null!,
        LikeCountText = null!;
    public Particles HeartParticle = null!;

    private void PreparePost(MetaVisitData character)
    {
        PostNameText.Text = character.GetName();
        InstagramBackground.Color = character.MetaCollectionBackground;
        character.MetaCollectionUncompleteCharacterProfile.ShowOn(IncompleteCharImage);
        new CharacterPicture(Item.SkeletonGraphic.Skin.Split(' '), "smile").ShowOn(CompletedProfileImage);
        HeartImage.Saturation = 0;
        ShowLikes(0);
    }

    private async Task FlashInRevealRoutine()
    {
        using var hold = ScreenInput.Hold();
        ShowPage(second: true);
        _charRect.SetParent(SecondParentMask, keepWorld: false);
        _charRect.Scale = _homeScale;
        _charRect.AnchoredPosition = new(0, Item.CharacterData.RevealInstagramOffsetY + PostDrop);
        Item.SkeletonGraphic.Play("photo", track: 2);

        await Async.Delay(LikesDelay, Life);
        Item.SkeletonGraphic.Frozen = true;
        await SetHeart();
        await OfferContinue(SecondButtonDelay);
    }

    private async Task SetHeart()
    {
        HeartImage.Saturation = 1;
        HeartParticle.Play();
        SoundRaiser.Raise(SoundController.Sounds.RevealLikes);
        var seconds = MasterController.Instance.GameConfig.RevealLikeIncreaseDurationSeconds;
        var count = Tween.Value(0, Rng.Cosmetic(LeastShareOfLikes, 1) * MostLikes, seconds, ShowLikes, Node).With(Ease.Linear);
        while (count.IsRunning)
        {
            HeartImage.Node.SetScale(1.3f);
            await HeartImage.Node.ScaleTo(1, BeatSeconds).Wait(Life);
        }
        HeartParticle.Stop();
    }

    private void ShowLikes(float likes) => LikeCountText.Text = Localizer.Text("key_reveal_likes", (int)likes);
}

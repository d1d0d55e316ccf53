namespace RibbonRoom;

/// <summary>The speech panel: the heroine with a step's text, or the pages that a character at home speaks herself.</summary>
public sealed class TutorialTextBox : Component
{
    public Group Body = null!;
    public Node HeroineLayout = null!,
        CharacterSpeechLayout = null!,
        ContinueIcon = null!;
    public Figure Heroine = null!;
    public Label HeroineText = null!,
        CharacterSpeechText = null!;
    public AnimationLoop TextBoxShowLoop = null!,
        TextBoxHideLoop = null!;
    public float SecondsPerGlyph = 0.02f;

    private float _revealSeconds;
    private int _pageIndex;

    /// <summary>The step whose text is shown.</summary>
    public TutorialStepConfig? Config { get; private set; }

    private bool HasPages => Config?.TextBoxText.Count > 0;
    private Label ShownLabel => HasPages ? CharacterSpeechText : HeroineText;
    private bool IsRevealing => Config != null && ShownLabel.VisibleGlyphCount < ShownLabel.GlyphCount;

    /// <param name="centerY">Its height above the screen's middle.</param>
    public void Show(TutorialStepConfig config, float centerY)
    {
        if (Node.Active && Body.Alpha > 0)
            FadeOutOldText();
        Config = config;
        Node.Active = true;
        Node.AnchoredPosition = new Vector2(0, centerY);
        HeroineLayout.Active = !HasPages;
        CharacterSpeechLayout.Active = HasPages;
        ContinueIcon.Active = false;
        if (HasPages)
            ShowPage(0);
        else
            ShowHeroineText(config);
        PlayLoop(TextBoxShowLoop);
    }

    public void Hide()
    {
        if (Config == null)
            return;
        Config = null;
        PlayLoop(TextBoxHideLoop).OnComplete(() => Node.Active = false);
    }

    /// <summary>A tap shows the rest of the words, then the next page; false when all has been said.</summary>
    public bool TryShowMoreText()
    {
        if (IsRevealing)
            _revealSeconds = ShownLabel.GlyphCount * SecondsPerGlyph + 1;
        else if (_pageIndex + 1 < Config?.TextBoxText.Count)
            ShowPage(_pageIndex + 1);
        else
            return false;
        return true;
    }

    protected override void Update()
    {
        if (!IsRevealing)
            return;
        _revealSeconds += Time.DeltaSeconds;
        ShownLabel.VisibleGlyphCount = 1 + (int)(_revealSeconds / SecondsPerGlyph);
        ContinueIcon.Active = !IsRevealing && (HasPages || Config!.DismissWithBackgroundClick);
    }

    /// <summary>What was said before fades where it stands.</summary>
    private void FadeOutOldText()
    {
        var words = PopupCloseAnimation.CreatePicture(Body.Node, Node.Parent!);
        SortingLayerManager.SetSortingData(words.Node, SortingLayer.Default, Sorting.GetLayerAndOrder(Node).Order - 1);
        AnimationLoop.Named("FadeOut").StartAnimation(words.Node, words).OnComplete(words.Node.Destroy);
    }

    private void ShowHeroineText(TutorialStepConfig config)
    {
        var isOverridden = config.OverrideTutorialTexKey != "" && CollectableManager.Instance.ShouldOverrideTutorialText46();
        var textKey = isOverridden ? config.OverrideTutorialTexKey : config.TextKey;
        var textTable = TutorialController.Instance.TutorialSequence.TextTable;
        HeroineText.Text = config.CustomText ?? Localizer.Instance.GetLocalizedStringFromTable(textTable, textKey);
        HeroineText.VisibleGlyphCount = config.IsTextRevealedGradually ? 0 : int.MaxValue;
        _revealSeconds = 0;
        Heroine.PlayClip(config.Mood);
        Heroine.QueueClip("listen", loop: true);
    }

    private void ShowPage(int index)
    {
        _pageIndex = index;
        _revealSeconds = 0;
        CharacterSpeechText.Text = Localizer.GetText(Config!.TextBoxText[index]);
        CharacterSpeechText.VisibleGlyphCount = 0;
    }

    private Tween PlayLoop(AnimationLoop loop)
    {
        Body.Node.KillTweens();
        return loop.StartAnimation(Body.Node, Body);
    }
}

/*
 * Shows a step's text in one of two layouts and reveals it glyph by glyph. Show stores the config,
 * picks the speech layout if the config has pages or the heroine layout otherwise, and starts the
 * animation; Update then raises the visible glyph count in each frame until the label is full.
 * TryShowMoreText completes a running reveal first and turns the page only on a later call.
 * Config, the elapsed time and the page index are shared by these methods, and a null Config stops
 * the reveal.
 */
namespace RibbonRoom;

/// <summary>Shows the heroine with the text of a step, or the speech of a character on the home screen.</summary>
public sealed class TutorialTextBox : Component
{
    public Group Body = null!;
    public Node HeroineLayout = null!,
        CharacterSpeechLayout = null!,
        ContinueIcon = null!;
    public Figure Heroine = null!;
    public Label HeroineText = null!,
        CharacterSpeechText = null!;
    public AnimationPreset TextBoxShowAnimation = null!,
        TextBoxHideAnimation = null!;
    public float RevealSecondsPerGlyph = 0.02f;

    private float _elapsedTextRevealSeconds;
    private int _speechPageIndex;

    /// <summary>The step whose text is shown, or null.</summary>
    public TutorialStepConfig? Config { get; private set; }

    /// <summary>
    /// A null Config or page list makes the comparison false, so the heroine layout is the
    /// fallback.
    /// </summary>
    private bool HasSpeechPages => Config?.TextBoxText.Count > 0;
    private Label ShownTextLabel => HasSpeechPages ? CharacterSpeechText : HeroineText;
    private bool IsRevealingText => Config != null && ShownTextLabel.VisibleGlyphCount < ShownTextLabel.GlyphCount;

    /// <param name="centerY">The height of the text box above the middle of the screen.</param>
    public void Show(TutorialStepConfig config, float centerY)
    {
        // The picture of the old text has to be taken before the label and layouts below change.
        if (Node.Active && Body.Alpha > 0)
            FadeOutOldText();
        // Set before the layouts are chosen, because HasSpeechPages reads it.
        Config = config;
        Node.Active = true;
        Node.AnchoredPosition = new Vector2(0, centerY);
        HeroineLayout.Active = !HasSpeechPages;
        CharacterSpeechLayout.Active = HasSpeechPages;
        ContinueIcon.Active = false;
        if (HasSpeechPages)
            ShowSpeechPage(0);
        else
            ShowHeroineText(config);
        PlayTextBoxAnimation(TextBoxShowAnimation);
    }

    public void Hide()
    {
        if (Config == null)
            return;
        Config = null;
        // Config is cleared at once, but the node stays active until the animation ends, so that
        // the box can be seen disappearing.
        PlayTextBoxAnimation(TextBoxHideAnimation).OnComplete(() => Node.Active = false);
    }

    /// <summary>Shows the rest of the current page at once, or else the next page. Returns false if there is no more text.</summary>
    public bool TryShowMoreText()
    {
        // Only the time moves forward here; the next Update shows the glyphs. With 50 glyphs at
        // 0.02 seconds, the time becomes 2 seconds, enough for about 100 glyphs.
        if (IsRevealingText)
            _elapsedTextRevealSeconds = ShownTextLabel.GlyphCount * RevealSecondsPerGlyph + 1;
        else if (_speechPageIndex + 1 < Config?.TextBoxText.Count)
            ShowSpeechPage(_speechPageIndex + 1);
        else
            return false;
        return true;
    }

    protected override void Update()
    {
        if (!IsRevealingText)
            return;
        _elapsedTextRevealSeconds += Time.DeltaSeconds;
        // The 1 makes the first glyph appear in the first frame. After 0.11 seconds at 0.02 per
        // glyph, 1 + 5 = 6 glyphs are visible.
        ShownTextLabel.VisibleGlyphCount = 1 + (int)(_elapsedTextRevealSeconds / RevealSecondsPerGlyph);
        // IsRevealingText is evaluated again with the new count, so the icon appears in the same
        // frame as the last glyph.
        ContinueIcon.Active = !IsRevealingText && (HasSpeechPages || Config!.DismissWithBackgroundClick);
    }

    /// <summary>Fades out a picture of the old text, while the new text appears.</summary>
    private void FadeOutOldText()
    {
        var oldTextPicture = PopupCloseAnimation.CreatePictureOfNode(Body.Node, Node.Parent!);
        // One order below the box, so that the new text is drawn over the fading picture.
        SortingLayerManager.SetLayerAndOrder(oldTextPicture.Node, SortingLayer.Default, Sorting.GetLayerAndOrder(Node).Order - 1);
        AnimationPreset.GetByName("FadeOut").StartAnimation(oldTextPicture.Node, oldTextPicture).OnComplete(oldTextPicture.Node.Destroy);
    }

    private void ShowHeroineText(TutorialStepConfig config)
    {
        var isOverridden = config.OverrideTutorialTexKey != "" && CurrencyItemRules.Instance.DoDestroyedBubblesLeaveCoins();
        var textKey = isOverridden ? config.OverrideTutorialTexKey : config.TextKey;
        var textTable = TutorialController.Instance.FeatureTutorialSequence.TextTableName;
        // A text set by code takes precedence over both keys.
        HeroineText.Text = config.HeroineTextSetByCode ?? Localizer.Instance.GetLocalizedStringFromTable(textTable, textKey);
        HeroineText.VisibleGlyphCount = config.IsTextRevealedGradually ? 0 : int.MaxValue;
        _elapsedTextRevealSeconds = 0;
        Heroine.PlayClip(config.Mood);
        Heroine.QueueClip("listen", loop: true);
    }

    private void ShowSpeechPage(int index)
    {
        _speechPageIndex = index;
        _elapsedTextRevealSeconds = 0;
        CharacterSpeechText.Text = Localizer.GetText(Config!.TextBoxText[index]);
        CharacterSpeechText.VisibleGlyphCount = 0;
    }

    private Tween PlayTextBoxAnimation(AnimationPreset preset)
    {
        // Stops a show or hide animation that is still running, which would otherwise compete with
        // the new one.
        Body.Node.KillTweens();
        return preset.StartAnimation(Body.Node, Body);
    }
}

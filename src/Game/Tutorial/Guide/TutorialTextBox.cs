namespace RibbonRoom;

/// <summary>The speech panel: the heroine with a step's text, or the pages that a character at home speaks herself.</summary>
public sealed class TutorialTextBox : Component
{
    public Group Body = null!;
    public Node GuideForm = null!,
        SpeechForm = null!,
        ContinueMark = null!;
    public Figure Heroine = null!;
    public Label TutorialText = null!,
        TutorialTextLeftAligned = null!;
    public AnimationLoop TextBoxShowLoop = null!,
        TextBoxHideLoop = null!;
    public float SecondPerCharacter = 0.02f;

    private float _revealSeconds;
    private int _currentTextIndex;

    /// <summary>The step whose text is shown.</summary>
    public TutorialStepConfig? Config { get; private set; }

    private bool HasPages => Config?.TextBoxText.Count > 0;
    private Label Words => HasPages ? TutorialTextLeftAligned : TutorialText;
    private bool IsRevealing => Config != null && Words.VisibleLetters < Words.LetterCount;

    /// <param name="middle">Its height above the screen's middle.</param>
    public void Show(TutorialStepConfig config, float middle)
    {
        if (Node.Active && Body.Alpha > 0)
            LeaveWords();
        (Config, Node.Active) = (config, true);
        Node.AnchoredPosition = new Vector2(0, middle);
        (GuideForm.Active, SpeechForm.Active) = (!HasPages, HasPages);
        ContinueMark.Active = false;
        if (HasPages)
            ShowPage(0);
        else
            ShowGuide(config);
        Play(TextBoxShowLoop);
    }

    public void Hide()
    {
        if (Config == null)
            return;
        Config = null;
        Play(TextBoxHideLoop).OnComplete(() => Node.Active = false);
    }

    /// <summary>A tap shows the rest of the words, then the next page; false when all has been said.</summary>
    public bool TryAdvance()
    {
        if (IsRevealing)
            _revealSeconds = Words.LetterCount * SecondPerCharacter + 1;
        else if (_currentTextIndex + 1 < Config?.TextBoxText.Count)
            ShowPage(_currentTextIndex + 1);
        else
            return false;
        return true;
    }

    protected override void Update()
    {
        if (!IsRevealing)
            return;
        _revealSeconds += Time.Delta;
        Words.VisibleLetters = 1 + (int)(_revealSeconds / SecondPerCharacter);
        ContinueMark.Active = !IsRevealing && (HasPages || Config!.DismissWithBackgroundClick);
    }

    /// <summary>What was said before fades where it stands.</summary>
    private void LeaveWords()
    {
        var words = PopupCloseAnimation.PictureOf(Body.Node, Node.Parent!);
        SortingLayerManager.SetObjectSortingData(words.Node, SortingLayer.Default, Sorting.Of(Node).Order - 1);
        AnimationLoop.Named("FadeOut").StartAnim(words.Node, words).OnComplete(words.Node.Destroy);
    }

    private void ShowGuide(TutorialStepConfig config)
    {
        var isOverridden = config.OverrideTutorialTexKey != "" && CollectableManager.Instance.IsOverrideTutorialTextStep46();
        TutorialText.Text = config.Words
            ?? Localizer.Instance.GetLocalizedStringFromTable(
                TutorialController.Instance.SequentialTutorial.TextTable,
                isOverridden ? config.OverrideTutorialTexKey : config.TextKey
            );
        (_revealSeconds, TutorialText.VisibleLetters) = (0, config.IsTold ? 0 : int.MaxValue);
        Heroine.Play(config.Mood);
        Heroine.Queue("listen", loop: true);
    }

    private void ShowPage(int index)
    {
        (_currentTextIndex, _revealSeconds) = (index, 0);
        TutorialTextLeftAligned.Text = Localizer.Text(Config!.TextBoxText[index]);
        TutorialTextLeftAligned.VisibleLetters = 0;
    }

    private Tween Play(AnimationLoop loop)
    {
        Body.Node.KillTweens();
        return loop.StartAnim(Body.Node, Body);
    }
}

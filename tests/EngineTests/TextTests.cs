namespace Tests.EngineTests;

public sealed class TextTests : EngineTestBase
{
    private const float DefaultFontSize = 50;

    /// <summary>A phrase is a group of words that stay on one line. Lines may only end at a "|".</summary>
    [Theory]
    // Japanese phrases end at punctuation, and before kanji or katakana that follow hiragana.
    [InlineData("プレゼントよ！|ごほうびはここに|届くの。|タップで|ボードへ。")]
    // 「この」 belongs to the next word.
    [InlineData("この言語で|ゲームを|再起動します。")]
    // The polite 「お」 belongs to the next word, and 「い」 is a part of 「買い物」.
    [InlineData("最初の|お客さまは|お買い物中")]
    // A phrase can be in brackets.
    [InlineData("引っ越しの|「ごほうび」|カード")]
    // Korean and European phrases end at spaces.
    [InlineData("이건 |끌어서 |합쳐 |보세요!")]
    // A single letter belongs to the next word, and so does a short word at the start of a sentence.
    [InlineData("What |a comb! |A comb. |I say |no. |My mirror |too.")]
    // Hiragana after a bracket belong to the phrase in the brackets.
    [InlineData("あの人の|「タクシー」よ。|この花")]
    // French punctuation belongs to its word, even with a space in between.
    [InlineData("Elle |dit : |« Bientôt ! »")]
    // A line may end after a hyphen, but not begin with a dash or a percent sign.
    [InlineData("Two – |or |three? |Well-|worn: |1 %")]
    // Fewer than four letters after a hyphen belong to the word before it.
    [InlineData("Donne-moi |ta |garde-|robe |et |casse-la.")]
    [InlineData("Elige |bien, |¡o al |tuntún!")]
    // A short word at the start of the whole text may stand alone.
    [InlineData(" |No |way, |she |says. |No way.")]
    // The particles 「の」 and 「を」 end a phrase.
    [InlineData("花の|色を|お花")]
    // 「その」 and 「あの」 belong to the next word, even together.
    [InlineData("そのあの日は|春")]
    // A zero-width space allows a line break inside a phrase, and a word joiner forbids one.
    [InlineData("試して\u200B|みよう！|青と|絵の\u2060具")]
    public void LinesCanOnlyBreakBetweenPhrases(string textWithBreaks)
    {
        var glyphs = new List<Glyph>();
        RichText.ParseIntoGlyphs(textWithBreaks.Replace("|", ""), readsTags: false, weight: 400, DefaultFontSize, glyphs);
        var result = string.Concat(
            glyphs.Select((glyph, i) => (i > 0 && LineBreakRules.CanBreakLineAt([.. glyphs], i) ? "|" : "") + (char)glyph.CodePoint)
        );
        Assert.Equal(textWithBreaks.Replace("\u200B", "").Replace("\u2060", ""), result);
    }

    [FactWithGameFonts]
    public void ATextIsWrappedIntoLinesOfSimilarWidth()
    {
        var label = CreateWrappedLabel(width: 600);
        label.Text = "Somebody is waiting at home for you";
        Assert.Equal(2, label.LineCount);
        // With the word "at", the first line would be wider than 500. The word begins the second line, so that both lines have a similar
        // width.
        Assert.InRange(label.TextSizeWithoutShrinking.X, 400, 500);
    }

    /// <summary>Otherwise, the line would not be centered.</summary>
    [FactWithGameFonts]
    public void ASpaceAtTheEndOfALineDoesNotCountForItsWidth()
    {
        var label = CreateWrappedLabel(width: 600);
        var width = GetWidth("Hut");
        Assert.Equal(width, GetWidth("Hut "), 0.5f);
        Assert.Equal(width, GetWidth("Hut <br>Hut"), 0.5f);

        float GetWidth(string text)
        {
            label.Text = text;
            return label.TextSizeWithoutShrinking.X;
        }
    }

    [FactWithGameFonts]
    public void ALongJapanesePhraseIsWrappedBeforeItBecomesTiny()
    {
        var label = CreateWrappedLabel(width: 300);
        label.Text = "アトリエのためにもなります";
        Assert.Equal(2, label.LineCount);
        // A phrase stays on one line until it has shrunk to three quarters of its font size.
        Assert.InRange(label.FontSizeAfterShrinking, DefaultFontSize * 0.72f, DefaultFontSize * 0.76f);
        Assert.False(label.IsTooLargeForNode);
    }

    [FactWithGameFonts]
    public void ALongWordShrinksUntilItFitsIntoALine()
    {
        var label = CreateWrappedLabel(width: 300);
        label.Text = "Schaufensterpuppen";
        // The lowest possible font size is half of the default.
        Assert.InRange(label.FontSizeAfterShrinking, DefaultFontSize * 0.5f, DefaultFontSize * 0.74f);
        Assert.False(label.IsTooLargeForNode);
    }

    [Fact]
    public void LabelsWithMatchedFontSizesHaveOneSizeThatFitsAll()
    {
        var labels = CreateLabelsWithMatchedFontSizes();
        Assert.Single(labels.Select(label => label.FontSizeAfterShrinking).Distinct());
        Assert.All(labels, label => Assert.False(label.IsTooLargeForNode));
    }

    [Fact]
    public void LabelsWithMatchedFontSizesReturnToTheirDefaultSizeWhenTheirTextsBecomeShorter()
    {
        var labels = CreateLabelsWithMatchedFontSizes();
        labels.ForEach(label => label.Text = "Hut");
        Label.EqualizeFontSizes(labels);
        Assert.All(labels, label => Assert.Equal(DefaultFontSize, label.FontSizeAfterShrinking));
    }

    private static List<Label> CreateLabelsWithMatchedFontSizes()
    {
        var labels = new[] { "Schaufensterpuppen", "Hut", "アトリエのためにもなります" }
            .Select(text =>
            {
                var label = CreateWrappedLabel(width: 300);
                label.Text = text;
                return label;
            })
            .ToList();
        Label.EqualizeFontSizes(labels);
        return labels;
    }

    [Fact]
    public void OnlyLabelsThatShowATranslatedKeyChangeWithTheLanguage()
    {
        using var content = new ContentFolderCopy("texts");
        content.WriteFile("texts/en/hat.json", """{ "key_hat": "Hat", "key_new_hat": "New hat" }""");
        content.WriteFile("texts/de/hat.json", """{ "key_hat": "Hut" }""");
        var screen = ComponentCallRecorder.CreateScreenRoot();
        var (translated, onlyInEnglish) = (CreateLabel("key_hat"), CreateLabel("key_new_hat"));
        var (withUnknownKey, withReplacedText) = (CreateLabel("key_no_hat"), CreateLabel("key_hat"));
        withReplacedText.Text = "Maeve";
        AssertTexts(expectedTranslation: "Hat");

        LocalizedTexts.CurrentLanguage = "de";
        Engine.RunFrames();
        AssertTexts(expectedTranslation: "Hut");

        void AssertTexts(string expectedTranslation)
        {
            Assert.Equal(expectedTranslation, translated.Text);
            Assert.Equal("New hat", onlyInEnglish.Text);
            Assert.Equal("key_no_hat", withUnknownKey.Text);
            Assert.Equal("Maeve", withReplacedText.Text);
        }

        Label CreateLabel(string key)
        {
            var label = new Node("Text", screen).AddComponent<Label>();
            label.TextKey = key;
            return label;
        }
    }

    [TheoryWithGameFonts]
    [InlineData("one line", 1400, 1)]
    [InlineData("wrapped", 420, 3)]
    public void ALinkIsFoundAtThePositionOfItsWords(string layout, float width, int lineCount)
    {
        var node = new Node("Text", ComponentCallRecorder.CreateScreenRoot()) { Size = new Vector2(width, 400) };
        var label = node.AddComponent<Label>();
        (label.FontSize, label.Wrap, label.Align) = (50, true, Align.TopLeft);
        label.Text = "Please read <link=terms>our terms</link> and <link=privacy>privacy</link> first";
        Assert.True(lineCount == label.LineCount, $"{layout}: {label.LineCount} lines");
        const string NoLink = "-";
        Assert.Equal([NoLink, "terms", NoLink, "privacy", NoLink], FindLinksInReadingOrder());

        List<string> FindLinksInReadingOrder()
        {
            const float DistanceBetweenPoints = 4;
            var topLeftCorner = node.Rect.Min.WithY(node.Rect.Max.Y);
            var lineHeight = label.TextSizeWithoutShrinking.Y / lineCount;
            List<string> links = [];
            for (var y = lineHeight / 2; y < 400; y += lineHeight)
            for (var x = DistanceBetweenPoints / 2; x < width; x += DistanceBetweenPoints)
            {
                var link = label.FindLinkIdAt(node.LocalToWorld(topLeftCorner + new Vector2(x, -y))) ?? NoLink;
                if (link != links.LastOrDefault())
                    links.Add(link);
            }
            return links;
        }
    }

    [FactWithGameFonts]
    public void EachTagChangesHowItsWordsLook()
    {
        string[] texts =
        [
            "one word more",
            "one <b>word</b> more",
            "one <u>word</u> more",
            "one <color=#D42A6E>word</color> more",
            "one <gradient=#D42A6E,#3070F0>word</gradient> more",
            "one <size=50%>word</size> more",
            "one <size=60>word</size> more",
            "one <size=+60>word</size> more",
            "one<br>word more",
            "one <sprite=coin> more",
        ];
        var screen = ComponentCallRecorder.CreateScreenRoot();
        var label = new Node("Text", screen) { Size = new Vector2(1000, 300) }.AddComponent<Label>();
        HashSet<string> screenshots = [];
        foreach (var text in texts)
            Assert.True(screenshots.Add(GetBase64ScreenshotOfLabel(label, text)), text);
    }

    [FactWithGameFonts]
    public void AnEmptyTagChangesNothing()
    {
        var label = new Node("Text", ComponentCallRecorder.CreateScreenRoot()) { Size = new Vector2(1000, 300) }.AddComponent<Label>();
        Assert.Equal(GetBase64ScreenshotOfLabel(label, "one word more"), GetBase64ScreenshotOfLabel(label, "one word <b></b>more"));
    }

    /// <summary>The game's fonts lack the narrow space before a French exclamation mark.</summary>
    [FactWithGameFonts]
    public void ANarrowSpaceIsDrawnAsANormalOne()
    {
        var label = new Node("Text", ComponentCallRecorder.CreateScreenRoot()) { Size = new Vector2(1000, 300) }.AddComponent<Label>();
        Assert.Equal(GetBase64ScreenshotOfLabel(label, "one word\u00A0!"), GetBase64ScreenshotOfLabel(label, "one word\u202F!"));
    }

    private string GetBase64ScreenshotOfLabel(Label label, string text)
    {
        label.Text = text;
        Engine.RunFrames();
        return Convert.ToBase64String(Renderer.TakeScreenshot(0.5f));
    }

    private static Label CreateWrappedLabel(float width)
    {
        var label = new Node("Text", ComponentCallRecorder.CreateScreenRoot()) { Size = new Vector2(width, 400) }.AddComponent<Label>();
        (label.FontSize, label.Wrap) = (DefaultFontSize, true);
        return label;
    }
}

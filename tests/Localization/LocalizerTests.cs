using Tests.EngineTests;

namespace Tests.LocalizationTests;

public sealed class LocalizerTests : IDisposable
{
    private readonly ContentCopy _content = new();
    private readonly HeadlessEngine _bench = new();

    public LocalizerTests()
    {
        _content.Write(
            "texts/en/test.json",
            """
            {
              "hello": "Hello {0}", "both": "{1} and {0}", "named": "{Count} left", "Feature_7/hello": "Ahoy",
              "RecurringEvent7Strings/hello": "Hi", "RecurringEvent7Strings/bye": "Bye", "AutumnStrings/hello": "Boo",
              "SeasonPass7Strings/hello": "Ciao", "SeasonPass7Strings/bye": "Until next season"
            }
            """
        );
        _content.Write("texts/fr/test.json", """{ "hello": "Salut {0}" }""");
    }

    public void Dispose()
    {
        _bench.Dispose();
        _content.Dispose();
    }

    [Theory]
    [InlineData("", "", "xx", "en")]
    [InlineData("", "", "fr", "fr")]
    [InlineData("", "ko", "fr", "ko")]
    [InlineData("ja", "ko", "fr", "ja")]
    [InlineData("", "../en", "de", "de")]
    public void ThePlayersChoiceComesBeforeTheDevicesLanguageAndATestersBeforeBoth(
        string tester,
        string saved,
        string device,
        string language
    )
    {
        Store.SetString("tavrel_custom_language", tester);
        Store.SetString("selected_language", saved);
        Device.Language = device;
        Localizer.Instance.Initialize();
        Assert.Equal(language, Localizer.Instance.GetCurrentLanguage());
    }

    [Fact]
    public void AChosenLanguageIsSpokenFromTheNextGameOnAndBackedByEnglish()
    {
        Localizer.Instance.Initialize();
        Localizer.Instance.SelectLanguage("fr");
        Assert.Equal("Hello Ada", Localizer.GetText("hello", "Ada"));

        _bench.RestartProcess();
        Localizer.Instance.Initialize();
        Assert.Equal("Salut Ada", Localizer.GetText("hello", "Ada"));
        Localizer.Instance.SelectLanguage("en");
        Localizer.Instance.Initialize();
        Assert.Equal("Hello Ada", Localizer.GetText("hello", "Ada"));
        Assert.Equal("b and a", Localizer.GetText("both", new[] { "a", "b" }));
        Assert.Equal("{1} and a", Localizer.GetText("both", new[] { "a" }));
        Assert.Equal("Sale", new TranslatedText { en = "Sale", fr = "" }.GetLocalizedString());
        Assert.Equal("Angebot", new TranslatedText { en = "", de = "Angebot" }.GetLocalizedString());
    }

    [Fact]
    public void AnOfferFromTheServiceSpeaksEachLanguageOfTheGame()
    {
        Localizer.Instance.Initialize();
        var words = JsonUtils.Deserialize<TranslatedText>(
            JsonUtils.TrySerialize(Localizer.Languages.ToDictionary(language => language, language => $"in {language}"))
        )!;
        foreach (var language in Localizer.Languages)
        {
            Localizer.Instance.SelectLanguage(language);
            Localizer.Instance.Initialize();
            Assert.Equal(
                ($"in {language}", "in en"),
                (words.GetLocalizedString(), new TranslatedText { en = "in en" }.GetLocalizedString())
            );
        }
    }

    /// <summary>Then the device's language may change.</summary>
    [Fact]
    public void WhoChoosesTheLanguageThatSheReadsAlreadyKeepsIt()
    {
        Device.Language = "ko";
        Localizer.Instance.Initialize();
        Localizer.Instance.SelectLanguage("ko");
        Localizer.Instance.SelectLanguage("xx");
        _bench.RestartProcess();
        Device.Language = "fr";
        Localizer.Instance.Initialize();
        Assert.Equal("ko", Localizer.Instance.GetCurrentLanguage());
    }

    /// <summary>And a tester may set another after that.</summary>
    [Fact]
    public void WhoeverChoosesALanguageIsDoneWithTheTesters()
    {
        Assert.Equal(["ja", "ja", "fr", "ko"], new[] { Set("ja"), Choose("xx"), Choose("fr"), Set("ko") });

        static string Set(string language)
        {
            Store.SetString(Localizer.TesterLanguageKey, language);
            return Next();
        }

        static string Choose(string language)
        {
            Localizer.Instance.SelectLanguage(language);
            return Next();
        }

        static string Next()
        {
            Localizer.Instance.Initialize();
            return LocalizedTexts.Language;
        }
    }

    /// <summary>Only where the balance has the second set of things, and only what somebody has worded anew.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ASetMayHaveSecondWords(bool areWanted)
    {
        _content.Write("texts/en/test.json", """{ "key_itemsetid11_B": "Second thoughts", "key_itemsetid12_B": "Never" }""");
        using var game = new HeadlessGame().Start();
        CurrentGame.Balance.BalanceItemSetConfig.UseVariantItemDictionary = areWanted;
        CurrentGame.MainBoardData.GetExactItemSet(11)!.UseVariantLocalization = true;
        foreach (var key in new[] { "key_itemsetid11", "key_itemsetid12", "key_item_11_1" })
            Assert.Equal(areWanted && key == "key_itemsetid11" ? "Second thoughts" : LocalizedTexts.Find(key), Localizer.GetText(key));
    }

    [Fact]
    public void AFeatureMayWordAKeyItsOwnWayAndAMissingTextIsEmpty()
    {
        Localizer.Instance.Initialize();
        Assert.Equal("Ahoy", Localizer.Instance.GetLocalizedFromBoardEventTable(7, "hello"));
        Assert.Equal("3 left", Localizer.GetText("named", new { Count = 3 }));
        Assert.Equal("", Localizer.GetText("absent"));
    }

    [Fact]
    public void TheTableThatAFeaturesContentNamesGoesBeforeTheNumberedOne()
    {
        Localizer.Instance.Initialize();
        new Node("Master").AddComponent<MasterController>().Enabled = false;
        Assert.Equal("Hi", Read("hello"));

        MasterController.Instance.MasterFeatureHandler.RegisterHandler(new AutumnEvent { ID = 7, IsInitialized = true });
        Assert.Equal(["Boo", "Bye", "3 left"], [Read("hello"), Read("bye"), Read("named").Replace("{Count}", "3")]);

        static string Read(string key) => Localizer.Instance.GetLocalizedFromRecurringEventTable(7, key);
    }

    [Fact]
    public void ASeasonReadsTheWordsOfItsLookThenThoseUnderItsNumber()
    {
        Localizer.Instance.Initialize();
        var season = new Season(new() { ID = 7 }, new() { LocalizationTableName = "AutumnStrings" }, new());
        Assert.Equal(["Boo", "Until next season", "{Count} left"], new[] { "hello", "bye", "named" }.Select(key => season.GetText(key)));
    }

    private sealed class AutumnEvent : ModelTests.RunningFeature, IContentTextsHandler
    {
        public string LocalizationTableName => "AutumnStrings";
    }
}

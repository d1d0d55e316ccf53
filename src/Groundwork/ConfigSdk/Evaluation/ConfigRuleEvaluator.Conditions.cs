/*
 * Decides whether a JSON tree of user attributes satisfies a JSON condition. MeetsCondition
 * resolves logical operators by recursion; otherwise it looks up each named attribute with
 * FindAttribute and passes it to DoesAttributeMatch, which compares it literally or hands it to
 * EvaluateOperator. Operators such as $not, $all and $elemMatch lead back into these methods, so
 * conditions can nest. A missing attribute travels through as a C# null, and each operator settles
 * what that means.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

public static partial class ConfigRuleEvaluator
{
    /// <summary>
    /// Limits one match attempt, so that a heavily backtracking pattern can't stall the evaluation
    /// of a rule.
    /// </summary>
    private static readonly TimeSpan RegexTimeout = TimeSpan.FromMilliseconds(100);

    /// <summary>
    /// Returns true if the attributes meet a condition. If the condition contains a logical operator such as "$or", its other members are
    /// ignored.
    /// </summary>
    public static bool MeetsCondition(JToken attributes, JObject condition)
    {
        // The order of these checks sets the precedence: if "$and" and "$or" are both present,
        // only "$or" is evaluated. An operand of the wrong JSON type makes the cast throw.
        if (condition["$or"] is { } any)
            return MeetsAnyCondition(attributes, (JArray)any);
        if (condition["$nor"] is { } none)
            return !MeetsAnyCondition(attributes, (JArray)none);
        if (condition["$and"] is { } all)
            return MeetsAllConditions(attributes, (JArray)all);
        if (condition["$not"] is { } opposite)
            return !MeetsCondition(attributes, (JObject)opposite);
        return condition.Properties().All(member => DoesAttributeMatch(member.Value, FindAttribute(attributes, member.Name)));
    }

    /// <summary>
    /// An empty list counts as met, so "$or": [] is true and "$nor": [] is false.
    /// </summary>
    public static bool MeetsAnyCondition(JToken attributes, JArray conditions) =>
        conditions.Count == 0 || conditions.Any(condition => MeetsCondition(attributes, (JObject)condition));

    public static bool MeetsAllConditions(JToken attributes, JArray conditions) =>
        conditions.All(condition => MeetsCondition(attributes, (JObject)condition));

    /// <summary>
    /// An object made only of operators is a set of tests that must all pass. Other values must be
    /// deeply equal to the attribute, where a missing attribute counts as JSON null.
    /// </summary>
    public static bool DoesAttributeMatch(JToken conditionValue, JToken? attributeValue) =>
        conditionValue is JObject operators && ContainsOnlyOperators(operators)
            ? operators.Properties().All(member => EvaluateOperator(member.Name, attributeValue, member.Value))
            : JToken.DeepEquals(conditionValue, attributeValue ?? JValue.CreateNull());

    /// <summary>
    /// Also true for {}, which therefore matches whatever the attribute holds, even if it is
    /// missing.
    /// </summary>
    public static bool ContainsOnlyOperators(JObject obj) => obj.Properties().All(member => member.Name.StartsWith('$'));

    /// <summary>
    /// For a missing attribute, "$eq", "$in", "$regex" and the four ordering operators are false,
    /// while "$ne" is true, and so is "$nin" with an array operand. Unknown operators are false.
    /// </summary>
    public static bool EvaluateOperator(string operatorName, JToken? attributeValue, JToken operand) =>
        operatorName switch
        {
            "$eq" => operand is JValue && JToken.DeepEquals(operand, attributeValue),
            "$ne" => !EvaluateOperator("$eq", attributeValue, operand),
            "$lt" => CompareJsonValues(attributeValue, operand) < 0,
            "$lte" => CompareJsonValues(attributeValue, operand) <= 0,
            "$gt" => CompareJsonValues(attributeValue, operand) > 0,
            "$gte" => CompareJsonValues(attributeValue, operand) >= 0,
            "$regex" => attributeValue is not null && MatchesRegex(attributeValue.ToString(), operand.ToString()),
            "$in" => operand is JArray allowed && ContainsElementWithSameText(allowed, attributeValue),
            "$nin" => operand is JArray barred && !ContainsElementWithSameText(barred, attributeValue),
            "$all" => operand is JArray conditions
                && attributeValue is JArray elements
                && conditions.All(condition => elements.Any(element => DoesAttributeMatch(condition, element))),
            "$elemMatch" => HasListElementMeetingCondition(operand, attributeValue),
            "$size" => attributeValue is JArray array && DoesAttributeMatch(operand, array.Count),
            "$exists" => (bool)operand == (GetJsonTypeName(attributeValue) != "null"),
            "$type" => GetJsonTypeName(attributeValue) == operand.ToString(),
            "$not" => !DoesAttributeMatch(operand, attributeValue),
            _ => false,
        };

    public static bool HasListElementMeetingCondition(JToken condition, JToken? attributeValue)
    {
        if (condition is not JObject test || attributeValue is not JArray elements)
            return false;
        return elements.Any(IsMatch);

        // The second test also serves logical operators: for {"$or": [...]}, EvaluateOperator
        // doesn't know "$or" and gives false, then MeetsCondition evaluates it with the element as
        // the attributes.
        bool IsMatch(JToken element) => (ContainsOnlyOperators(test) && DoesAttributeMatch(test, element)) || MeetsCondition(element, test);
    }

    public static string GetJsonTypeName(JToken? attributeValue) =>
        attributeValue?.Type switch
        {
            null or JTokenType.Null or JTokenType.Undefined => "null",
            JTokenType.Object => "object",
            JTokenType.Array => "array",
            JTokenType.Integer or JTokenType.Float => "number",
            JTokenType.String => "string",
            JTokenType.Boolean => "boolean",
            _ => "unknown",
        };

    private static JToken? FindAttribute(JToken attributes, string path) =>
        path.Split('.').Aggregate((JToken?)attributes, (value, step) => (value as JObject)?[step]);

    /// <summary>
    /// The result is null if the attribute is missing or not a scalar, and comparing null with 0 is
    /// false for all four ordering operators.
    /// </summary>
    private static int? CompareJsonValues(JToken? attribute, JToken operand) => (attribute as JValue)?.CompareTo((JValue)operand);

    /// <summary>
    /// Comparing text lets the number 1 match the string "1", unlike "$eq".
    /// </summary>
    private static bool ContainsElementWithSameText(JArray array, JToken? value) =>
        value is not null && array.Any(element => element.ToString() == value.ToString());

    private static bool MatchesRegex(string text, string pattern)
    {
        try
        {
            return Regex.IsMatch(text, pattern, RegexOptions.None, RegexTimeout);
        }
        catch (Exception failure) when (failure is ArgumentException or RegexMatchTimeoutException)
        {
            return false;
        }
    }
}

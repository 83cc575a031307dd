using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Analyzers;

/// <summary>
/// Suppresses the warning about unset non-nullable fields for authored fields, because the content loader sets them and reports missing
/// ones. All other fields need a value, a "?", or "= null!" if they are set before their first use.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class AuthoredFieldSuppressor : DiagnosticSuppressor
{
    static readonly SuppressionDescriptor filledByContent = new("AUTHORED", "CS8618", "The content loader fills authored fields.");

    public override ImmutableArray<SuppressionDescriptor> SupportedSuppressions { get; } = [filledByContent];

    public override void ReportSuppressions(SuppressionAnalysisContext context)
    {
        foreach (var diagnostic in context.ReportedDiagnostics)
        {
            // In a class with a constructor, the warning is reported there, with the field as an additional location.
            var at = diagnostic.AdditionalLocations.Count > 0 ? diagnostic.AdditionalLocations[0] : diagnostic.Location;
            if (at.SourceTree is not { } tree) continue;
            var node = tree.GetRoot(context.CancellationToken).FindNode(at.SourceSpan);
            if (context.GetSemanticModel(tree).GetDeclaredSymbol(node, context.CancellationToken) is IFieldSymbol { IsStatic: false } field
                && IsAuthored(field))
                context.ReportSuppression(Suppression.Create(filledByContent, diagnostic));
        }
    }

    /// <summary>Must match the rules of the field table.</summary>
    static bool IsAuthored(IFieldSymbol field) =>
        Has(field, "AuthoredAttribute") || field.DeclaredAccessibility == Accessibility.Public && !Has(field, "RunTimeAttribute");

    static bool Has(ISymbol symbol, string attribute)
    {
        foreach (var data in symbol.GetAttributes())
            if (data.AttributeClass?.Name == attribute) return true;
        return false;
    }
}
